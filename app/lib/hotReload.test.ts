/*
 * Plays a save during development with a fake `hot` object: the second `hotTable` call stands for
 * the module running again, and `finish` for the accepted update that follows it.
 */
import { hotTable, onTableSaved } from './hotReload';

test('what is new in a saved table reaches whoever holds the old one, before the screens draw anew', () => {
  let finish = () => {};
  const hot = { accept: (onSaved: () => void) => void (finish = onSaved) };
  const held: Record<string, string> = hotTable({ id: 1, hot }, 'words', { yes: '是', no: '不' });
  const drawn: unknown[] = [];
  onTableSaved(() => drawn.push({ ...held }));
  hotTable({ id: 1, hot }, 'words', { yes: '好', no: '不' });
  finish();
  expect(drawn).toEqual([{ yes: '好', no: '不' }]);
});
