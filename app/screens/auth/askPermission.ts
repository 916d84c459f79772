import i18n from '@/i18n';
import { showErrorAlert } from '@/lib/alert';
import { showAlert } from '@/platform/alert';
import { permissions } from '@/platform/permissions';
import type { Permission } from '@/platform/permissions.types';

type Texts = Record<'unavailable' | 'refused' | 'blocked', string>;

/** Gets a permission or says why not. Answers whether the work that needs it should be tried. */
export async function askPermission(permission: Permission, texts: Texts): Promise<boolean> {
  const status = await permissions.check(permission);
  if (status === 'granted') return true;
  if (status === 'denied') {
    // A user who blocks it here for good is told by the work itself what it lacks.
    if ((await permissions.request(permission)) !== 'denied') return true;
    showErrorAlert(texts.refused, i18n.t('Oops'));
  } else if (status === 'blocked') {
    showAlert({ title: '提示', message: texts.blocked, buttons: [{ text: '关闭' }] });
  } else {
    showAlert({ message: texts.unavailable, buttons: [{ text: '确定' }] });
  }
  return false;
}
