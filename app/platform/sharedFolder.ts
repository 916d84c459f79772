import { type Directory, Paths } from 'expo-file-system';

const GROUP = 'group.app.halvora.chat';

/** Only here are the app and its share window let at each other's files, on iOS. Elsewhere they are one. */
export const sharedFolder: Directory | undefined = Paths.appleSharedContainers[GROUP];

/** The same for secrets. */
export const sharedGroup = sharedFolder && GROUP;
