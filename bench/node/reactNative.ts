/** What the database asks of the phone, for measurements in Node.js. */
export const Platform = { OS: 'node', select: <T>(choices: { default?: T }) => choices.default };
/** The measured process is in front from its start to its end. */
export const AppState = { currentState: 'active', addEventListener: () => {} };
