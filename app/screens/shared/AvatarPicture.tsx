import { useCallback, useState } from 'react';
import { StyleSheet, View } from 'react-native';

import { useColors } from '@/theme';
import { CustomIcon } from '@/ui/CustomIcon';
import { Picture } from '@/ui/Picture';
import type { PictureSource } from '@/ui/Picture.types';

import { useOnceConnected } from './useOnceConnected';

/** The same in every theme. */
const FRAME = '#f2f2f2';

type Props = {
  source: PictureSource;
  isPerson: boolean;
  size: number;
  borderRadius: number;
};

export function AvatarPicture({ source, isPerson, size, borderRadius }: Props) {
  const { bannerBackground } = useColors();
  const [failed, setFailed] = useState<string>();
  const forget = useCallback(() => setFailed(undefined), []);
  const look = [styles.frame, { width: size, height: size, borderRadius, backgroundColor: bannerBackground }];
  const isMissing = !!failed && failed === source.uri;
  useOnceConnected(isMissing, forget);
  if (isMissing) {
    return (
      <View style={[look, styles.substitute]}>
        <Substitute isPerson={isPerson} size={size} />
      </View>
    );
  }
  return (
    <Picture
      source={source}
      onError={() => setFailed(source.uri)}
      priority="high"
      // The name stands beside it, or on what it is pressed for.
      accessibilityLabel=""
      // Also what is out of sight, as in the drawer, is there when the network isn't.
      loading="eager"
      // A browser would let the mouse carry the picture away, also where a row is to be swiped.
      draggable={false}
      style={look}
    />
  );
}

function Substitute({ isPerson, size }: Pick<Props, 'isPerson' | 'size'>) {
  const { auxiliaryText } = useColors();
  return <CustomIcon name={isPerson ? 'user' : 'team'} size={size * 0.6} color={auxiliaryText} />;
}

const styles = StyleSheet.create({
  frame: { borderWidth: StyleSheet.hairlineWidth, borderColor: FRAME },
  substitute: { alignItems: 'center', justifyContent: 'center' },
});
