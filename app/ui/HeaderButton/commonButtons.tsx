/*
 * Ready-made header buttons that pair a glyph and a translated label with a container for their
 * side. Where the caller's props are spread last, they replace the defaults, `onPress` included.
 * Labels are translated during render, so they follow the language in force at that time.
 */
import i18n from '@/i18n';
import { device } from '@/platform/device';

import { HeaderButtonContainer } from './HeaderButtonContainer';
import { HeaderButtonItem, type HeaderButtonItemProps } from './HeaderButtonItem';

type ItemProps = Partial<HeaderButtonItemProps>;
type PressProps = { onPress: () => void; testID?: string };

/** Opens and closes the drawer. */
export function Drawer({ navigation, ...props }: ItemProps & { navigation: { toggleDrawer(): void } }) {
  return (
    <HeaderButtonContainer left>
      <HeaderButtonItem
        iconName="hamburguer"
        accessibilityLabel={i18n.t('Show_more')}
        onPress={() => navigation.toggleDrawer()}
        {...props}
      />
    </HeaderButtonContainer>
  );
}

/** Leaves a modal screen, by `onPress` or one screen back. */
export function CloseModal({ navigation, ...props }: ItemProps & { navigation?: { pop(): void } }) {
  // `navigation` is taken out of the props so that it does not reach the item. With neither it nor
  // `onPress`, a press does nothing.
  return (
    <HeaderButtonContainer left>
      <HeaderButtonItem
        iconName="close"
        accessibilityLabel={i18n.t('Close')}
        onPress={() => navigation?.pop()}
        {...props}
      />
    </HeaderButtonContainer>
  );
}

/** Leaves a screen without what was typed or chosen there; on iOS in words. */
export function CancelModal(props: PressProps) {
  // `iconName` has to be there as undefined: spread over the default 'close', it removes the
  // glyph, and the item then shows its title. Elsewhere this is false, which spreads to nothing,
  // so the glyph and its label stay.
  const words = device.isIOS && {
    iconName: undefined,
    title: i18n.t('Cancel'),
    accessibilityLabel: i18n.t('Cancel'),
  };
  return <CloseModal {...words} {...props} />;
}

export function More({ onPress, testID }: PressProps) {
  return (
    <HeaderButtonContainer>
      <HeaderButtonItem
        iconName="kebab"
        accessibilityLabel={i18n.t('Actions')}
        onPress={onPress}
        testID={testID}
      />
    </HeaderButtonContainer>
  );
}

/**
 * No default handler here, so `onPress` is required, unlike in `Drawer`.
 */
export function Download(props: HeaderButtonItemProps) {
  return (
    <HeaderButtonContainer>
      <HeaderButtonItem iconName="download" accessibilityLabel={i18n.t('Save')} {...props} />
    </HeaderButtonContainer>
  );
}

export function Preferences(props: HeaderButtonItemProps) {
  return (
    <HeaderButtonContainer>
      <HeaderButtonItem iconName="settings" accessibilityLabel={i18n.t('Preferences')} {...props} />
    </HeaderButtonContainer>
  );
}
