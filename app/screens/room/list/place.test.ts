import { arrive, begin, hold, lead, type Place, release, see, type Sight } from './place';

const WINDOW = 700;

/** What happens, a second after the other or sooner: a sight is a list that has moved or changed. */
type Happening = Partial<Sight> | 'held' | 'rows came' | 'led' | 'arrived';

function live(happenings: Happening[], isLive = true): Place['state'] {
  let sight: Sight = { left: 0, height: 3000, window: WINDOW, at: 0 };
  const story = happenings.reduce<Place>(
    (place, happening) => {
      switch (happening) {
        case 'held':
          return hold(place);
        case 'rows came':
          return release(place);
        case 'led':
          return lead(place);
        case 'arrived':
          return arrive(place, sight, isLive);
        default:
          sight = { ...sight, at: sight.at + 1000, ...happening };
          return see(place, sight, isLive);
      }
    },
    see(begin(false), sight, isLive),
  );
  return story.state;
}

test.each<[story: string, happenings: Happening[], state: Place['state']]>([
  ['new rows come below', ['rows came', { height: 3100, left: 100 }, { left: 0 }], 'following'],
  ['the field below grows', [{ window: 600, left: 100 }, { left: 0 }], 'following'],
  ['a finger leaves by a breadth', ['held', { left: 1 }, { left: 2 }], 'reading'],
  ['a screen reader shows an older one, which no input tells of', [{ left: 300 }], 'reading'],
  [
    'the same, and lower rows above hide it for a moment',
    [{ left: 300 }, { height: 2500, left: 0 }],
    'reading',
  ],
  [
    'lower rows hide it for some looks',
    [{ left: 40 }, { height: 2500, left: 0, at: 2000 }, { at: 2100 }],
    'reading',
  ],
  ['a screen reader does it as rows are measured', [{ left: 900, height: 3050 }, {}], 'reading'],
  ['a wheel does it while rows are measured', ['held', { left: 300, height: 3050 }], 'reading'],
  [
    'rows come after a wheel that left nothing',
    ['held', 'rows came', { left: 60, height: 3060 }],
    'following',
  ],
  ['the reader comes back', [{ left: 300 }, { left: 0 }], 'following'],
  [
    'what was below the reader is deleted',
    [{ left: 50 }, { height: 2950, left: 0 }, { left: 0 }],
    'following',
  ],
  ['a jump begins to move', ['led', { left: 0 }, { left: 400 }], 'led'],
  ['it leads up', ['led', { left: 400 }, 'arrived'], 'reading'],
  ['it leads to the newest', ['led', { left: 0 }, 'arrived'], 'following'],
  ['a finger stops it', ['led', { left: 400 }, 'held'], 'reading'],
])('%s', (_story, happenings, state) => {
  expect(live(happenings)).toBe(state);
});

test('the end of a part of the history is no newest message', () => {
  expect(live([{ left: 300 }, { left: 0 }], false)).toBe('reading');
});
