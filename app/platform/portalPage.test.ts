/*
 * Runs each address with the first bytes of its answer through the check, and compares the verdict
 * with the expected one.
 */
import { isPortalPage } from './portalPage';

const PAGE = '\n<!DOCTYPE html><title>酒店无线网络</title>';

// The first row passes because the query is cut off before the ending is read. In the last, the
// tag comes after other bytes, and only a beginning counts.
test.each([
  ['/file-upload/a/报告.docx?zn_uid=u', PAGE, true],
  ['/file-upload/a/voice.aac', '<HTML>', true],
  ['/file-upload/a/page.html', PAGE, false],
  ['/file-upload/a/notes.txt', PAGE, false],
  ['/file-upload/a/README', PAGE, false],
  ['/file-upload/a/报告.docx', 'PK\u0003\u0004 <html>', false],
])('%s that begins with %j', (path, content, expected) => {
  expect(isPortalPage(`https://chat.example.com${path}`, new TextEncoder().encode(content))).toBe(expected);
});
