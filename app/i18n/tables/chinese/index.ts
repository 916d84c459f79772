import { hotTable } from '@/lib/hotReload';

import { editionLabels } from './editionLabels';
import { labels } from './labels';
import { serverErrors } from './serverErrors';

/** The default language's table. It holds every text key; what another table lacks is answered from here. */
export const chinese = hotTable(module, 'chinese', { ...serverErrors, ...labels, ...editionLabels });

export type TextKey = keyof typeof chinese;

export type TextTable = Readonly<Partial<Record<TextKey, string>>>;
