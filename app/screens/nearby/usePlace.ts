import { useState } from 'react';

import { position } from '@/platform/position';
import type { Coordinates } from '@/platform/position.types';
import { useAnswer } from '@/screens/shared/useAnswer';
import type { ServerContext } from '@/sync/context';

async function sharePlace({ client }: ServerContext): Promise<Coordinates> {
  const { longitude, latitude } = await position.get();
  await client.setLocation([longitude, latitude]);
  return { longitude, latitude };
}

/** Where the user is, once the server knows it too. While it isn't known it is asked for whenever `isWanted` turns true. */
export function usePlace(isWanted: boolean) {
  const [place, setPlace] = useState<Coordinates>();
  const { failure, retry } = useAnswer(isWanted && !place ? 'place' : undefined, async (context) =>
    setPlace(await sharePlace(context)),
  );
  return { place, failure, retry };
}
