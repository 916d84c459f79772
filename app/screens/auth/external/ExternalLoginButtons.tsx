import { View } from 'react-native';

import { useAppSelector } from '@/store';
import { lazyPart } from '@/ui/lazyPart';

import { blockHeight } from './sizes';

const ServiceButtons = lazyPart(async () => (await import('./ServiceButtons')).ServiceButtons);

type Props = {
  /** Whether a form follows, from which a divider keeps the buttons apart. */
  separator?: boolean;
};

/** The other services through which the server lets people log in, at the top of its login screens. */
export function ExternalLoginButtons({ separator = true }: Props) {
  const services = Object.values(useAppSelector((state) => state.login.services));
  if (services.length === 0) return null;
  return (
    <View style={{ minHeight: blockHeight(services.length, separator) }}>
      <ServiceButtons services={services} separator={separator} />
    </View>
  );
}
