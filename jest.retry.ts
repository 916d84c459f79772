// Many tests live with a chat server and its pauses, which a busy machine can upset. As with the walks in the browser, a
// second try decides there, and the first one's error is printed all the same.
if (process.env.CI) jest.retryTimes(1, { logErrorsBeforeRetry: true });
