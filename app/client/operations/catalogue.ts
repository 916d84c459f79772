// Two operations of one name would not compile here.
export * from './autoTranslate';
export * from './directory';
export * from './edition';
export * from './encryptionKeys';
export * from './invites';
export * from './members';
export * from './memberServices';
export * from './messageLists';
export * from './messages';
export * from './omnichannel';
export * from './rooms';
export * from './slashCommands';
export * from './teams';
export * from './threads';
export * from './users';
