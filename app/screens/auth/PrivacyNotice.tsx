import { StyleSheet, Text, View } from 'react-native';

import { openLink } from '@/navigation/openLink';
import { LEGAL_PAGES } from '@/platform/buildSettings';
import { sharedStyles } from '@/ui/sharedStyles';

const PARAGRAPHS = [
  '1.一键登录功能需要短暂切换到4G或5G网络以验证您的手机号状态和身份，因此app会用到系统设置权限',
  '2.搜索附近的人，app需要开启卫星定位权限',
  '3.app版本更新、聊天过程图片、视频等文件需要存储到您手机的SD卡上，因此需要开启SD卡的读写权限',
  '4.聊天过程中的发送语音、视频、文件功能，需要开启麦克风、摄像头及图库的操作权限',
  'app安装所需的设备权限均为保障app正常运营所需，我们不会恶意收集或向他人泄露您的个人隐私',
];

/** What the user consents to; the dialog around it is white in every theme. */
export function PrivacyNotice() {
  return (
    <View>
      <View style={styles.introduction}>
        <Text style={styles.text}>请充分阅读并理解</Text>
        <LegalLink title="《用户协议》" url={LEGAL_PAGES.agreement} />
        <Text style={styles.text}>和</Text>
        <LegalLink title="《隐私政策》" url={LEGAL_PAGES.privacy} />
      </View>
      {PARAGRAPHS.map((paragraph) => (
        <Text key={paragraph} style={[styles.text, styles.paragraph]}>
          {paragraph}
        </Text>
      ))}
    </View>
  );
}

function LegalLink({ title, url }: { title: string; url: string }) {
  return (
    <Text accessibilityRole="link" onPress={() => openLink(url)} style={[styles.text, styles.link]}>
      {title}
    </Text>
  );
}

const styles = StyleSheet.create({
  // One sentence in pieces: it runs as Chinese does, also in an app that runs the other way.
  introduction: {
    direction: 'ltr',
    alignSelf: 'flex-start',
    flexDirection: 'row',
    flexWrap: 'wrap',
    alignItems: 'center',
    marginBottom: 5,
  },
  text: { ...sharedStyles.textRegular, fontSize: 12, lineHeight: 20, color: '#2f343d' },
  // Tall enough for a finger without moving the lines around it.
  link: { color: '#08c15c', paddingVertical: 12 },
  paragraph: { marginBottom: 8 },
});
