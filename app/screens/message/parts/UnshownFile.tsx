import i18n from '@/i18n';
import { useTheme } from '@/theme';
import { TryAgain } from '@/ui/TryAgain';

import type { Place } from './mediaFile';
import { openFile } from './openFile';

type Props = Place & {
  link: string;
  name?: string;
  onLongPress?: () => void;
};

/** Stands for a picture or video that this device can't show, and hands it on to what can. */
export function UnshownFile({ link, name, user, baseUrl, onLongPress }: Props) {
  const { theme } = useTheme();
  return (
    <TryAgain
      iconName="download"
      hint={i18n.t('File_not_shown')}
      onPress={() => void openFile({ link, name, user, baseUrl, theme, isUnshown: true })}
      onLongPress={onLongPress}
      testID="unshown-file"
    />
  );
}
