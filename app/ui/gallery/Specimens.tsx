/*
 * Lays out the shared controls with fixed sample data, from headers and dialogs down to fields,
 * rows and pickers. Colours come from the nearest theme context, so the same tree can be drawn
 * several times under different themes. Handlers mostly do nothing; the exceptions open dialogs,
 * raise a toast, run a timed loading state or flip the switch. What state there is lives in the
 * group that needs it and is not shared between columns.
 */
import { type ReactNode, useRef, useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';

import { showConfirmationAlert, showErrorAlert } from '@/lib/alert';
import { AppEventEmitter } from '@/lib/appEvents';
import { showPrompt } from '@/platform/alert';
import { useColors } from '@/theme';

import { Button } from '../Button';
import { FormTextInput } from '../FormTextInput';
import { HeaderBar } from '../HeaderBar';
import * as HeaderButton from '../HeaderButton';
import * as List from '../List';
import { LoadingIndicator } from '../LoadingIndicator';
import { LoadingModal } from '../LoadingModal';
import { NoticeDialog, type NoticeDialogHandle } from '../NoticeDialog';
import { OrDivider } from '../OrDivider';
import { PickerView } from '../PickerView';
import { SearchBox } from '../SearchBox';
import { sharedStyles } from '../sharedStyles';
import { Switch } from '../Switch';

/**
 * Stands in for handlers, so that a control is drawn and pressed as one in use, without any
 * effect.
 */
const nothing = () => {};
/**
 * Mixes scripts and runs long on purpose: it puts the one-line header title and a list row with an
 * action indicator under strain.
 */
const LONG = '产品设计与研发协作讨论组 Product Design & Engineering Sync';

/** One column of the gallery. */
export function Specimens() {
  // Groups with state are components of their own, so flipping the switch redraws the rows and not
  // the whole column.
  return (
    <>
      <Headers />
      <Dialogs />
      <Panel title="Button">
        <Button title="登录 Sign in" onPress={nothing} />
        <Button title="登录 Sign in" onPress={nothing} loading />
        <Button title="登录 Sign in" onPress={nothing} disabled />
        <Button title="稍后再说 Later" type="secondary" onPress={nothing} />
        <Button title="稍后再说 Later" type="secondary" onPress={nothing} loading />
        <OrDivider />
        <LoadingIndicator />
      </Panel>
      <Fields />
      <Rows />
      <Picker />
    </>
  );
}

/**
 * Sets a group on the plain background colour, which stands out from the auxiliary background of
 * the column around it.
 */
function Panel({ title, children }: { title: string; children: ReactNode }) {
  const colors = useColors();
  return (
    <View style={[styles.panel, { backgroundColor: colors.backgroundColor }]}>
      <Text style={[sharedStyles.textMedium, { color: colors.auxiliaryText }]}>{title}</Text>
      {children}
    </View>
  );
}

/**
 * The header is drawn without a navigator, so the drawer button gets a stub holding just
 * toggleDrawer. The search box comes twice: empty, then filled and with its cancel option.
 */
function Headers() {
  const { headerTitleColor } = useColors();
  return (
    <>
      <HeaderBar
        headerLeft={() => <HeaderButton.Drawer navigation={{ toggleDrawer: nothing }} />}
        headerTitle={() => (
          <Text
            numberOfLines={1}
            style={[sharedStyles.textSemibold, styles.headerTitle, { color: headerTitleColor }]}
          >
            {LONG}
          </Text>
        )}
        headerRight={() => (
          <HeaderButton.Container>
            <HeaderButton.Item iconName="create" onPress={nothing} />
            <HeaderButton.Item iconName="search" onPress={nothing} />
            <HeaderButton.Item title="完成" onPress={nothing} />
          </HeaderButton.Container>
        )}
      />
      <SearchBox onChangeText={nothing} />
      <SearchBox onChangeText={nothing} hasCancel defaultValue="设计 design" />
    </>
  );
}

function Dialogs() {
  // The notice is opened by a call on its handle, not by a prop. The handle is null until the
  // dialog is mounted, hence the optional call.
  const notice = useRef<NoticeDialogHandle>(null);
  const [isLoading, setLoading] = useState(false);

  const load = () => {
    setLoading(true);
    // Nothing else here ends the loading state: the modal goes away by itself after two and a half
    // seconds.
    setTimeout(() => setLoading(false), 2500);
  };

  // Passes the title, the content, two labels and two handlers by position, so their order
  // matters.
  const showNotice = () =>
    notice.current?.show(
      '发现新版本 2.4.0',
      <Text style={[sharedStyles.textRegular, styles.notice]}>
        优化了消息列表的流畅度，修复了若干已知问题。Improves scrolling in long conversations.
      </Text>,
      '立即更新',
      '以后再说',
      nothing,
      nothing,
    );

  // Error, Confirm, Prompt and Toast only make a call, and the app's root draws the result. The
  // notice and the loading modal are elements of this panel, so each column has its own pair.
  // Confirm gives a message without a title and Long labels a title without a message, which
  // covers both shapes as well as a button text too long for a narrow dialog.
  return (
    <Panel title="Dialogs">
      <View style={styles.wrap}>
        <Button
          title="Error"
          onPress={() => showErrorAlert('无法连接到服务器，请检查网络后重试。', '登录失败')}
          testID="gallery-error"
        />
        <Button
          title="Confirm"
          onPress={() =>
            showConfirmationAlert({
              message: '您将退出此频道，之后需要重新受邀才能加入。',
              confirmationText: '离开',
              onPress: nothing,
            })
          }
          testID="gallery-confirm"
        />
        <Button
          title="Long labels"
          onPress={() =>
            showConfirmationAlert({
              title: 'Verschlüsselung zurücksetzen?',
              confirmationText: 'Schlüssel zurücksetzen und abmelden',
              onPress: nothing,
            })
          }
          testID="gallery-long"
        />
        <Button
          title="Prompt"
          onPress={() =>
            showPrompt({
              title: '证书密码',
              message: '请输入此证书的密码',
              secure: true,
              placeholder: '密码',
              buttons: [{ text: '取消', style: 'cancel' }, { text: '确定' }],
            })
          }
          testID="gallery-prompt"
        />
        <Button title="Notice" onPress={showNotice} testID="gallery-notice" />
        <Button
          title="Toast"
          onPress={() => AppEventEmitter.emit('Toast', { message: '已复制到剪贴板' })}
          testID="gallery-toast"
        />
        <Button title="Loading" onPress={load} testID="gallery-loading" />
      </View>
      <NoticeDialog ref={notice} />
      <LoadingModal visible={isLoading} />
    </Panel>
  );
}

/**
 * The fields are given default values and no state, so what is typed stays in the field itself.
 * The last one has both an error and a reason, and so shows the coloured text together with the
 * message; either can also come alone.
 */
function Fields() {
  return (
    <Panel title="FormTextInput">
      <FormTextInput placeholder="用户名或邮箱" iconLeft="user" testID="gallery-field" />
      <FormTextInput
        placeholder="密码"
        secureTextEntry
        iconLeft="locker"
        defaultValue="correct horse battery staple"
      />
      <FormTextInput label="昵称" defaultValue="林小雨 Xiaoyu" />
      <FormTextInput label="邮箱" defaultValue="xiaoyu@example.com" editable={false} />
      <FormTextInput placeholder="服务器地址" loading />
      <FormTextInput placeholder="搜索" iconRight="close" onIconRightPress={nothing} />
      <FormTextInput
        label="用户名"
        defaultValue="xiaoyu"
        error={{ error: 'error-field-unavailable', reason: '该用户名已被占用，请换一个。' }}
      />
    </Panel>
  );
}

function Rows() {
  const colors = useColors();
  // The switch shows only the value it is given, so it needs this state to move when pressed.
  const [isOn, setOn] = useState(true);
  // Spread into every item, because the titles here are finished text and not translation keys.
  // The section and the info line take flags of their own for the same purpose.
  const row = { translateTitle: false, translateSubtitle: false };
  return (
    <List.Container>
      <List.Section title="通知 Notifications" translateTitle={false}>
        <List.Separator />
        <List.Item {...row} title="消息提醒" right={() => <Switch value={isOn} onValueChange={setOn} />} />
        <List.Separator />
        <List.Item {...row} title={LONG} onPress={nothing} showActionIndicator />
        <List.Separator />
        <List.Item
          {...row}
          title="林小雨 Xiaoyu"
          subtitle="在线 · Shanghai gyjpq"
          left={() => <List.Icon name="user" />}
          onPress={nothing}
          showActionIndicator
          rightInfo="新版本"
        />
        <List.Separator />
        <List.Item {...row} title="加密密钥" alert onPress={nothing} showActionIndicator />
        <List.Separator />
        <List.Item {...row} title="不可用 Disabled" disabled onPress={nothing} showActionIndicator />
        <List.Separator />
        <List.Item
          {...row}
          title="退出登录"
          color={colors.dangerColor}
          onPress={nothing}
          left={() => <List.Icon name="logout" color={colors.dangerColor} />}
        />
        <List.Separator />
        <List.Info
          info="关闭后，您仍会收到提及您的消息。You will still be notified when someone mentions you."
          translateInfo={false}
        />
      </List.Section>
    </List.Container>
  );
}

function Picker() {
  // Gives entries such as { label: 'Seconds', second: 10, value: 10 }: the label is the same for
  // all three, and the number travels beside it.
  const data = [10, 20, 30].map((second) => ({ label: 'Seconds', second, value: second }));
  // Takes the place of a real navigator, with the two functions the picker is handed here.
  const navigation = { goBack: nothing, setOptions: nothing };
  // The first picker has its entries from the start, with 20, the middle one, as its value. The
  // second starts with neither and is given a search that answers with the same three entries
  // whatever is typed.
  return (
    <>
      <View style={styles.picker}>
        <PickerView navigation={navigation} route={{ params: { data, value: 20 } }} />
      </View>
      <View style={styles.picker}>
        <PickerView navigation={navigation} route={{ params: { onChangeText: async () => data } }} />
      </View>
    </>
  );
}

/**
 * The pickers need a set height: inside a scroll view there is no leftover height for a child to
 * fill, and a picker that relies on flex would collapse.
 */
const styles = StyleSheet.create({
  panel: { padding: 16, marginTop: 16 },
  headerTitle: { flex: 1, fontSize: 17, alignSelf: 'center', marginEnd: 8 },
  wrap: { flexDirection: 'row', flexWrap: 'wrap', columnGap: 8, marginTop: 8 },
  notice: { fontSize: 14, lineHeight: 21, color: '#2f343d' },
  picker: { height: 240 },
});
