import { lazy, Suspense } from 'react';
import { View } from 'react-native';

import { useAppSelector } from '@/store';

import { blockHeight } from './sizes';

const ServiceButtons = lazy(async () => ({ default: (await import('./ServiceButtons')).ServiceButtons }));

type Props = {
  /** Whether a form follows, from which a divider keeps the buttons apart. */
  separator?: boolean;
};

/** The other services through which the server lets people log in, at the top of its login screens. */
export function ExternalLoginButtons({ separator = true }: Props) {
  const services = Object.values(useAppSelector((state) => state.login.services));
  if (services.length === 0) return null;
  return (
    <Suspense fallback={<View style={{ height: blockHeight(services.length, separator) }} />}>
      <ServiceButtons services={services} separator={separator} />
    </Suspense>
  );
}
