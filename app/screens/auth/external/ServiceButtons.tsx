/*
 * Draws a button for each login service and folds a long list down to its first few rows. Folded
 * rows stay rendered inside a clipped box: the toggle animates the height of that box, while
 * isCollapsed takes the same rows out of reach. A press hands the service to signInWith, which
 * chooses the way of signing in.
 */
import { useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import Animated, { Easing, useAnimatedStyle, useSharedValue, withTiming } from 'react-native-reanimated';

import i18n from '@/i18n';
import { useAppSelector } from '@/store';
import type { LoginService } from '@/store/types';
import { useColors } from '@/theme';
import { Button } from '@/ui/Button';
import { CustomIcon, type GlyphName } from '@/ui/CustomIcon';
import { OrDivider } from '@/ui/OrDivider';
import { sharedStyles } from '@/ui/sharedStyles';
import { Touchable } from '@/ui/Touchable';

import { signInWith } from './openSignIn';
import { FEW, listHeight, ROW_HEIGHT, ROW_SPACE } from './sizes';

const UNFOLDING = { duration: 300, easing: Easing.out(Easing.cubic) };

type Props = { services: LoginService[]; separator: boolean };

export function ServiceButtons({ services, separator }: Props) {
  const { actionTintColor } = useColors();
  const [isCollapsed, setCollapsed] = useState(true);
  // Starts at the folded height to match isCollapsed, which starts as true. The two are separate
  // states and have to change together, as they do in toggle.
  const height = useSharedValue(listHeight(FEW));
  const clip = useAnimatedStyle(() => ({ height: height.get() }));
  // Five services fold above a form but are shown in full without one; exactly FEW services don't
  // fold, as a toggle would have nothing to reveal.
  const canCollapse = separator && services.length > FEW;

  const toggle = () => {
    // isCollapsed still holds its value from before the press here, so true means that the list is
    // about to unfold to its full height.
    height.set(withTiming(listHeight(isCollapsed ? services.length : FEW), UNFOLDING));
    setCollapsed(!isCollapsed);
  };

  // The name is the key, so it must be unique among the services. With FEW at 3, the rows at index
  // 3 and 4 of five are hidden until the list unfolds.
  const rows = services.map((service, index) => (
    <ServiceButton
      key={service.name}
      service={service}
      isHidden={canCollapse && isCollapsed && index >= FEW}
    />
  ));
  return (
    <View testID="external-logins">
      {canCollapse ? (
        <>
          <Animated.View style={[styles.list, clip]}>{rows}</Animated.View>
          <Button
            title={i18n.t(isCollapsed ? 'Onboarding_more_options' : 'Onboarding_less_options')}
            type="secondary"
            onPress={toggle}
            color={actionTintColor}
            testID="external-logins-toggle"
          />
        </>
      ) : (
        rows
      )}
      {separator ? <OrDivider /> : null}
    </View>
  );
}

function ServiceButton({ service, isHidden }: { service: LoginService; isHidden: boolean }) {
  const { bodyText, titleText, chatComponentBackground } = useColors();
  const isCasEnabled = useAppSelector((state) => state.settings.CAS_enabled);
  const isSaml = service.service === 'saml';
  // This name makes both the label "Meteor" and the glyph "meteor-monochromatic"; the test ID and
  // the login itself keep the service's own name.
  const name = service.name === 'meteor-developer' ? 'meteor' : service.name;
  const label = name.charAt(0).toUpperCase() + name.slice(1);
  const standsAlone = isSaml || (service.service === 'cas' && isCasEnabled);
  // The glyph's name is put together from the service's name and merely cast, so the type checker
  // won't notice one that doesn't exist. Custom OAuth services, whose names are free, get none.
  const hasGlyph = service.authType === 'oauth' || service.authType === 'apple';
  // A service's own colours count only for SAML, and only as non-empty strings; otherwise the
  // theme's colour is used.
  const colour = (given: unknown, otherwise: string) =>
    isSaml && typeof given === 'string' && given ? given : otherwise;

  return (
    <Touchable
      onPress={() => signInWith(service)}
      style={[styles.button, { backgroundColor: colour(service.buttonColor, chatComponentBackground) }]}
      // Folded away, it is out of reach for keys and screen readers too.
      tabIndex={isHidden ? -1 : 0}
      aria-hidden={isHidden}
      testID={`external-login-${service.name}`}
    >
      {hasGlyph ? (
        <CustomIcon
          name={`${name}-monochromatic` as GlyphName}
          size={24}
          color={titleText}
          style={styles.glyph}
        />
      ) : null}
      <Text
        numberOfLines={2}
        style={[
          sharedStyles.textRegular,
          styles.label,
          { color: colour(service.buttonLabelColor, bodyText) },
        ]}
      >
        {standsAlone ? null : `${i18n.t('Continue_with')} `}
        <Text style={sharedStyles.textSemibold}>{label}</Text>
      </Text>
    </Touchable>
  );
}

const styles = StyleSheet.create({
  list: { overflow: 'hidden' },
  button: {
    height: ROW_HEIGHT,
    marginBottom: ROW_SPACE,
    paddingHorizontal: 48,
    borderRadius: 4,
    alignItems: 'center',
    justifyContent: 'center',
  },
  glyph: { position: 'absolute', start: 14 },
  label: { fontSize: 16, textAlign: 'center' },
});
