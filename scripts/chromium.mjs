import { existsSync } from 'node:fs';
import { delimiter, join } from 'node:path';

/** The variant without windows, with which tests need a quarter less processor time. */
const withoutWindow = ['chromium-headless-shell', 'chrome-headless-shell'];
const browsers = [
  'chromium',
  'chromium-browser',
  'google-chrome',
  'google-chrome-stable',
  'chrome.exe',
  'msedge.exe',
];
const elsewhere = [
  '/Applications/Google Chrome.app/Contents/MacOS/Google Chrome',
  join(process.env.PROGRAMFILES ?? '', 'Google/Chrome/Application/chrome.exe'),
  join(process.env['PROGRAMFILES(X86)'] ?? '', 'Microsoft/Edge/Application/msedge.exe'),
];

/** The path of an installed Chromium, or of the one in the variable `CHROMIUM`. */
export function findChromium() {
  return (
    process.env.CHROMIUM ??
    onPath([...browsers, ...withoutWindow]) ??
    elsewhere.find((path) => existsSync(path))
  );
}

/** The browser for tests, preferably the variant without windows. */
export function findTestBrowser() {
  return process.env.CHROMIUM ?? onPath(withoutWindow) ?? findChromium();
}

function onPath(names) {
  const folders = (process.env.PATH ?? '').split(delimiter);
  return folders
    .flatMap((folder) => names.map((name) => join(folder, name)))
    .find((path) => existsSync(path));
}
