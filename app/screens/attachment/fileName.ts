import { name as readName } from '@/lib/shapes';

/** Where a type's usual ending is not its own name. */
const ENDINGS: Record<string, string> = {
  'image/jpeg': 'jpg',
  'image/svg+xml': 'svg',
  'image/vnd.microsoft.icon': 'ico',
  'image/x-icon': 'ico',
  'video/quicktime': 'mov',
  'video/x-matroska': 'mkv',
  'video/x-msvideo': 'avi',
  'video/x-ms-wmv': 'wmv',
  'video/mpeg': 'mpg',
  'video/3gpp': '3gp',
  'video/3gpp2': '3g2',
  'video/ogg': 'ogv',
};

function findEnding(type: unknown, otherwise: string): string {
  if (typeof type !== 'string') return otherwise;
  const plain = type.split(';')[0]!.trim().toLowerCase();
  return ENDINGS[plain] ?? /^(?:image|video)\/([a-z0-9]{2,5})$/.exec(plain)?.[1] ?? otherwise;
}

/** Titles may come the way they stand in an address. */
export function decodeTitle(title: unknown): string {
  if (typeof title !== 'string') return '';
  try {
    return readName(decodeURI(title))!;
  } catch {
    return title;
  }
}

/** What a picture or video is saved as: its title with the ending of what it truly is. */
export function savedName(title: string, type: unknown, otherwise: 'jpg' | 'mp4'): string {
  const ending = findEnding(type, otherwise);
  const name = title.replace(/[\\/:*?"<>|\p{Cc}]/gu, '_').trim() || 'Halvora';
  const isSame = name.toLowerCase().endsWith(`.${ending}`) || (ending === 'jpg' && /\.jpeg$/i.test(name));
  return isSame ? name : `${name}.${ending}`;
}
