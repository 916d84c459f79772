/**
 * Has the system open the operator's web links in the app, where the build names their address. The web site must vouch
 * for the app too: see assetlinks.json (Android) and apple-app-site-association (iOS).
 */
module.exports = function withLinkAddress(config) {
  const address = process.env.EXPO_PUBLIC_LINK_ADDRESS;
  if (!address) return config;
  const { host, pathname } = new URL(/^https?:/.test(address) ? address : `https://${address}`);
  const base = pathname.replace(/\/$/, '');
  const data = ['room', 'auth', 'invite'].map((form) => ({ scheme: 'https', host, path: `${base}/${form}` }));
  const filter = { action: 'VIEW', autoVerify: true, data, category: ['BROWSABLE', 'DEFAULT'] };
  return {
    ...config,
    ios: { ...config.ios, associatedDomains: [`applinks:${host}`] },
    android: { ...config.android, intentFilters: [filter] },
  };
};
