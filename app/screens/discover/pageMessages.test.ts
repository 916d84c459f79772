/*
 * Feeds `answerPage` malformed messages and methods without an answer, and checks that neither the
 * screen's `go` nor an inherited method runs.
 */
import { answerPage } from './pageMessages';

test.each(['no JSON', 'null', '[]', '{}', '{"method":1}', '{"method":"back"}', '{"method":"toString"}'])(
  'a page that sends %s reaches nothing',
  (text) => {
    const go = jest.fn();
    // A plain lookup of "toString" on the answers would find this inherited method and call it.
    const inherited = jest.spyOn(Object.prototype, 'toString');
    answerPage({ go }, text, jest.fn());
    expect(inherited).not.toHaveBeenCalled();
    inherited.mockRestore();
    expect(go).not.toHaveBeenCalled();
  },
);
