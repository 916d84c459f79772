/*
 * Turns the browser's callbacks into one promise. A refusal by the user becomes Position_refused,
 * every other error Position_unknown, each with the browser's message.
 */
import { Failure } from './failure';
import type { Position } from './position.types';

const OPTIONS = { maximumAge: 5 * 60 * 1000, timeout: 20_000 };

export const position: Position = {
  get: () =>
    new Promise((resolve, reject) =>
      navigator.geolocation.getCurrentPosition(
        ({ coords }) => resolve(coords),
        ({ code, message, PERMISSION_DENIED }) =>
          reject(new Failure(code === PERMISSION_DENIED ? 'Position_refused' : 'Position_unknown', message)),
        OPTIONS,
      ),
    ),
};
