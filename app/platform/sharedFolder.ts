import { type Directory, Paths } from 'expo-file-system';

/** The one group that `app.json` names. */
const [group, folder] = Object.entries<Directory>(Paths.appleSharedContainers)[0] ?? [];

/** Only here are the app and its share window let at each other's files, on iOS. Elsewhere they are one. */
export const sharedFolder: Directory | undefined = folder;

/** The same for secrets. */
export const sharedGroup = group;
