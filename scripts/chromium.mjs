import { existsSync } from 'node:fs';
import { delimiter, join } from 'node:path';

/** Draws no window: tests take a quarter less of the processor with it. */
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

/** The path of a Chromium on this machine, or of the one that `CHROMIUM` names. */
export function findChromium() {
  return (
    process.env.CHROMIUM ??
    onPath([...browsers, ...withoutWindow]) ??
    elsewhere.find((path) => existsSync(path))
  );
}

/** The one for tests, which nobody watches. */
export function findTestBrowser() {
  return process.env.CHROMIUM ?? onPath(withoutWindow) ?? findChromium();
}

function onPath(names) {
  const folders = (process.env.PATH ?? '').split(delimiter);
  return folders
    .flatMap((folder) => names.map((name) => join(folder, name)))
    .find((path) => existsSync(path));
}
