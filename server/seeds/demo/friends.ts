import { stableId } from '../../workspace/ids';
import { OFFICE, type Person } from '../accounts';
import { madeUpName } from '../made-up-names';

const FRIENDS = 126;
const INVITED = 44;
/** So many were invited by the first account, the others by these. */
const DIRECTLY_INVITED = 12;
/** In degrees. */
const STEP = 0.0018;
const TURN = 2.4;

const usernameOf = (index: number) => `friend${String(index + 1).padStart(3, '0')}`;

/** Customers who live around the office, near ones first; some of them have come by invitation. */
export const friends = Array.from({ length: FRIENDS }, (_, index): Person => {
  const inviter = index < DIRECTLY_INVITED ? 'demo' : usernameOf(index % DIRECTLY_INVITED);
  const away = (index + 1) * STEP;
  return {
    username: usernameOf(index),
    // Neighbours in the list shall differ in their given names, which their pictures show.
    name: madeUpName(index * 43),
    customFields: {},
    invitedBy: index < INVITED ? stableId('user', inviter) : undefined,
    location: [OFFICE[0] + away * Math.cos(index * TURN), OFFICE[1] + away * Math.sin(index * TURN)],
  };
});
