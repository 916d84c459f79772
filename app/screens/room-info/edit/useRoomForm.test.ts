/*
 * Runs the form's hook against a fake client through three ends of a save: success, a cancelled
 * second factor and a refused name. The shared helper renames the room, saves, checks that nothing
 * but the name is sent and returns the hook's state after it.
 */
import { act, renderHook } from '@testing-library/react-native';

import type { SubscriptionRecord } from '@/database';
import { showErrorAlert } from '@/lib/alert';
import { AppEventEmitter } from '@/lib/appEvents';
import { Cancelled } from '@/lib/cancelled';
import { Refusal } from '@/platform/refusal';
import { setContext } from '@/sync/context';

import { useRoomForm } from './useRoomForm';

jest.mock('@/lib/alert', () => ({ showErrorAlert: jest.fn() }));

const saveRoomSettings = jest.fn();
const onToast = jest.fn();
const room = { rid: 'r1', t: 'c', name: 'early', topic: 'old' } as SubscriptionRecord;

beforeEach(() => {
  jest.clearAllMocks();
  setContext({ client: { saveRoomSettings } } as never);
  AppEventEmitter.on('Toast', onToast);
});
afterEach(() => AppEventEmitter.off('Toast', onToast));

async function saveWith(answer: Promise<unknown>) {
  saveRoomSettings.mockReturnValue(answer);
  const { result } = renderHook(() => useRoomForm(room));
  // The change needs an act of its own: save reads the settings of the render it belongs to, and
  // without a new render it would find nothing to save.
  act(() => result.current.change('name', '？！'));
  await act(() => result.current.save());
  expect(saveRoomSettings).toHaveBeenCalledWith('r1', { roomName: '？！' });
  return result.current;
}

it('says that the settings are saved, and has nothing left to save', async () => {
  const { isChanged, form } = await saveWith(Promise.resolve({ result: true }));
  expect(onToast).toHaveBeenCalledTimes(1);
  expect(isChanged).toBe(false);
  // The record was not updated, so this name comes from the saved edit, which holds until the
  // stored name changes.
  expect(form.name).toBe('？！');
});

it('says nothing when the user calls off the second factor, and keeps what was typed', async () => {
  const { isChanged, isSaving } = await saveWith(Promise.reject(new Cancelled()));
  expect(onToast).not.toHaveBeenCalled();
  expect(showErrorAlert).not.toHaveBeenCalled();
  expect({ isChanged, isSaving }).toEqual({ isChanged: true, isSaving: false });
});

it('marks a name that the server refuses', async () => {
  const refusal = { error: 'error-invalid-room-name', reason: '名称无效' };
  const { nameError, isChanged } = await saveWith(Promise.reject(new Refusal(refusal)));
  expect(nameError).toEqual(refusal);
  // The alert comes in addition to the mark on the field.
  expect(showErrorAlert).toHaveBeenCalledTimes(1);
  expect(isChanged).toBe(true);
});
