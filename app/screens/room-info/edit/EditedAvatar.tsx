/*
 * Shows a room's picture in its form and hands each choice to onChange, keeping no state of its
 * own. The picture has three states: undefined shows the present one by the room's rid, a string
 * shows that picture, and null passes neither, which leaves the avatar with the name and type.
 * Without onChange the picture can't be pressed and the delete button is not drawn.
 */
import { StyleSheet, View } from 'react-native';

import i18n from '@/i18n';
import { showFailure } from '@/lib/showFailure';
import { pickers } from '@/platform/pickers';
import { Avatar } from '@/screens/shared/Avatar';
import { useColors } from '@/theme';
import { CustomIcon } from '@/ui/CustomIcon';
import { Touchable } from '@/ui/Touchable';

type Props = {
  room: { rid: string; t: string; name: string };
  /** The picture chosen, as a data URL; null once it is to be taken away. */
  picture?: string | null;
  /** Absent where the server can't change it. */
  onChange?: (picture: string | null) => void;
};

/** The room's picture as it will be. */
export function EditedAvatar({ room, picture, onChange }: Props) {
  const { backgroundColor, dangerColor } = useColors();
  const choose = async () => {
    try {
      const chosen = await pickers.chooseAvatar();
      // An empty result changes nothing. It must not be passed on, since null would mean that the
      // picture is to be taken away.
      if (chosen) onChange?.(chosen);
    } catch (error) {
      showFailure(error);
    }
  };
  return (
    <View style={styles.avatar}>
      <Avatar
        text={room.name}
        type={room.t}
        rid={picture === undefined ? room.rid : undefined}
        avatar={picture ?? undefined}
        isStatic
        size={100}
        onPress={onChange && choose}
      />
      {onChange ? (
        <Touchable
          onPress={() => onChange(null)}
          accessibilityLabel={i18n.t('Delete')}
          style={[styles.reset, { backgroundColor: dangerColor }]}
          testID="room-info-edit-view-avatar-reset"
        >
          <CustomIcon name="delete" size={24} color={backgroundColor} />
        </Touchable>
      ) : null}
    </View>
  );
}

const styles = StyleSheet.create({
  avatar: { width: 100, alignSelf: 'center' },
  reset: { position: 'absolute', bottom: -10, end: -10, padding: 6, borderRadius: 4 },
});
