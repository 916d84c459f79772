/*
 * Calls newWorkspace alone and plants nothing on top of it.
 */
import { newWorkspace } from './accounts';

export const plantEmpty = () => newWorkspace('新的工作区');
