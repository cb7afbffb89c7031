// Opens the pages of a running app in the windows that shops have, and says what nobody can read or reach there.
//   node scripts/windows.mjs ADDRESS [PAGE…] [--only 844x390,800x600] [--lang fr] [--theme dark] [--pictures FOLDER]
// ADDRESS is what `npm start` prints. A PAGE is a path, such as `/cases/:caseId`, with the test ids of what to press there, if
// anything: '/cases/:caseId case-print'. Without one, all pages are opened.
import { mkdirSync } from 'node:fs';
import { join } from 'node:path';
import { parseArgs } from 'node:util';
import { chromium } from 'playwright-core';
import { findTestBrowser } from './chromium.mjs';
import { axeFaults } from './windows/axe-faults.mjs';
import { everyPage, printers, secretsFor, withId } from './windows/pages.mjs';
import { someonesPage } from './windows/someones-page.mjs';

/** Who uses these windows: the app learns that when it starts, but follows a change of size. */
const people = [
  {
    sizes: ['1024x768', '1280x720', '1366x600', '1536x730', '1920x1080', '800x600', '768x1024'],
    hasTouch: false,
    textSize: 16,
  },
  { sizes: ['360x640', '390x844', '844x390'], hasTouch: true, textSize: 16 },
  { sizes: ['1366x768@150'], hasTouch: false, textSize: 24 },
];
const { values, positionals } = parseArgs({
  allowPositionals: true,
  options: {
    only: { type: 'string' },
    lang: { type: 'string', default: 'fr,ar' },
    theme: { type: 'string', default: 'light' },
    pictures: { type: 'string', default: 'dist/windows' },
    phone: { type: 'string', default: '0550000101' },
    password: { type: 'string', default: 'atelier-amel' },
  },
});
const [address, ...named] = positionals;
const pages = named.length > 0 ? named : everyPage();
mkdirSync(values.pictures, { recursive: true });

const browser = await chromium.launch({
  executablePath: findTestBrowser(),
  ignoreDefaultArgs: ['--hide-scrollbars'],
});
for (const person of people) {
  const sizes = person.sizes.filter((size) => values.only?.split(',').includes(size) ?? true);
  if (sizes.length === 0) continue;
  const { page, device } = await someonesPage(browser, address, { ...person, ...values });
  for (const lang of values.lang.split(',')) {
    for (const name of pages) {
      await visit(page, device, name, lang, sizes).catch((error) =>
        console.log(`${name}-${lang}\n  ${error.message.split('\n')[0]}`),
      );
    }
  }
  await page.context().close();
}
await browser.close();

async function visit(page, device, name, lang, sizes) {
  const [path, ...presses] = name.split(' ');
  let layout;
  for (const size of sizes) {
    const [width, height] = size.split(/[x@]/).map(Number);
    await page.setViewportSize({ width, height });
    // Once a dialog is open, it stays a sheet or a window.
    const fitting = presses.length > 0 && width < 600 ? 'sheet' : 'window';
    if (fitting !== layout) {
      await page.evaluate(() => window.takeMoves());
      await open(page, device, path, lang);
      report(`${name}-${lang}-${size}`, await page.evaluate(() => window.takeMoves()));
      for (const one of presses) await press(page, one);
      // What they opened closes with the page.
      if (presses.length > 0) device.pretend({});
      layout = fitting;
    }
    await look(page, `${name}-${lang}-${size}`);
  }
}

async function open(page, device, path, lang) {
  const { href } = new URL(await withId(path, device), address);
  const preferences = {
    'app.locale': lang,
    'app.theme_mode': values.theme,
    'printing.printers': JSON.stringify(printers),
  };
  if (device.pretend({ preferences, secrets: secretsFor[path] })) await page.goto(href);
  else await page.evaluate(goOn, href);
  await page.locator('[data-page], main, form').locator('visible=true').first().waitFor();
  await settle(page);
}

/** Opens another page of the running app. Until that is ready, one sees the last page. */
async function goOn(href) {
  const shown = () => [...document.querySelectorAll('[data-page]')].find((page) => page.checkVisibility());
  const last = href === location.href ? undefined : shown();
  history.pushState(null, '', href);
  dispatchEvent(new PopStateEvent('popstate'));
  const end = performance.now() + 3000;
  while (last && shown() === last && performance.now() < end)
    await new Promise((resolve) => setTimeout(resolve, 20));
}

/** Presses a control, or writes into it: see `opened` in `pages.mjs`. On a phone, some are in the menu of the page. */
async function press(page, name) {
  const [, testId, place, text, isOptional] = /^([^*=?]+)(?:\*(\d+))?(?:=([^?]+))?(\?)?$/.exec(name);
  const control = page
    .getByTestId(place ? new RegExp(`^${testId}`) : testId)
    .locator('visible=true')
    .nth(Number(place ?? 0));
  const isHere = await control.waitFor({ timeout: 1000 }).then(
    () => true,
    () => false,
  );
  if (!isHere) {
    if (isOptional) return;
    await page.getByTestId('tvx_page.overflow').locator('visible=true').click();
  }
  await (text ? control.fill(text) : control.click());
  await settle(page);
}

async function look(page, name) {
  await settle(page);
  const file = name.replaceAll(/=\S+|[^\w.@-]+/g, '-').replaceAll(/^-|-(?=-)/g, '');
  await page.screenshot({ path: join(values.pictures, `${file}.jpg`), quality: 90 });
  const faults = await page.evaluate(async () => (await import('/in-page/find-faults.js')).findFaults());
  // What screen readers and keyboards miss depends on the layout, not on each size.
  if (/390x844|1280x720/.test(name)) faults.push(...(await axeFaults(page)));
  report(name, faults);
}

function report(name, faults) {
  if (faults.length > 0) console.log([name, ...faults].join('\n  '));
}

/** Waits until nothing is loading or moving any more. */
async function settle(page) {
  await page.evaluate(async () => {
    const isBusy = () =>
      document.querySelector('[class^=_skeleton], [data-testid$=loading], [aria-busy=true]') !== null ||
      document.getAnimations().some(({ effect }) => effect.getComputedTiming().endTime <= 3000);
    let last = performance.now();
    const watcher = new MutationObserver(() => {
      last = performance.now();
    });
    watcher.observe(document, { subtree: true, childList: true, attributes: true });
    // Clocks never come to rest.
    const end = last + 2000;
    while (performance.now() < end && (isBusy() || performance.now() < last + 60))
      await new Promise((resolve) => setTimeout(resolve, 20));
    watcher.disconnect();
  });
}
