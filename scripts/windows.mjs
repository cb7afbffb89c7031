// Opens pages of a running app in the windows that shops have, and says what nobody can read or reach there.
//   node scripts/windows.mjs ADDRESS PATH [PATH…] [--only 844x390,800x600] [--lang fr] [--pictures FOLDER] [--sums 100]
// ADDRESS is what `npm start` prints. `--sums` multiplies all amounts on the screen.
import { mkdirSync } from 'node:fs';
import { join } from 'node:path';
import { parseArgs } from 'node:util';
import { chromium } from 'playwright-core';
import { findTestBrowser } from './chromium.mjs';

const WINDOWS =
  '1024x768 1280x720 1366x600 1536x730 1920x1080 800x600 768x1024 360x640 390x844 844x390 1366x768@150';
const { values, positionals } = parseArgs({
  allowPositionals: true,
  options: {
    only: { type: 'string', default: WINDOWS.replaceAll(' ', ',') },
    lang: { type: 'string', default: 'fr,ar' },
    pictures: { type: 'string', default: 'dist/windows' },
    sums: { type: 'string', default: '1' },
    phone: { type: 'string', default: '0550000101' },
    password: { type: 'string', default: 'atelier-amel' },
  },
});
const [address, ...paths] = positionals;
mkdirSync(values.pictures, { recursive: true });

const browser = await chromium.launch({
  executablePath: findTestBrowser(),
  ignoreDefaultArgs: ['--hide-scrollbars'],
});
const page = await browser.newPage({ viewport: { width: 1280, height: 800 } });
page.setDefaultTimeout(30_000);
const browserSettings = await page.context().newCDPSession(page);
page.on('pageerror', (error) => console.error(error.stack ?? error.message));
if (values.sums !== '1') {
  // Finds the one place that rounds amounts for people: `shownAmount` in `format-money.ts`.
  await page.route('**/*.js', async (route) => {
    const answer = await route.fetch();
    const code = await answer.text();
    await route.fulfill({
      response: answer,
      body: code.replace(/(Math\.abs\(\w+\))(\+50\)\/100)/, `$1*${values.sums}$2`),
    });
  });
}
await page.goto(address);
await signIn();
for (const lang of values.lang.split(',')) {
  await speak(lang);
  for (const path of paths) {
    for (const window of values.only.split(',')) await look(path, window, lang);
  }
}
await browser.close();

async function signIn() {
  const welcome = page.getByTestId('auth.welcome.login');
  await welcome.or(page.getByRole('navigation')).first().waitFor();
  if (!(await welcome.isVisible())) return; // The device still knows who signed in before.
  await welcome.click();
  await page.getByTestId('auth.phone').fill(values.phone);
  await page.getByTestId('auth.login.password').fill(values.password);
  await page.getByTestId('auth.login.submit').click();
  const shop = page.locator('[data-testid^="auth.shop."]').first();
  await shop.or(page.getByRole('navigation')).first().waitFor();
  if (await shop.isVisible()) await shop.click();
  await page.getByRole('navigation').first().waitFor();
}

async function speak(lang) {
  await open('/settings/language', 1280, 800, 100);
  await page.getByTestId(`settings-ui-language-${lang}`).click();
  await page.locator(`html[lang=${lang}]`).waitFor();
}

async function open(path, width, height, zoom) {
  // The user's own text size, which conditions in CSS follow too.
  const standard = (16 * zoom) / 100;
  await browserSettings.send('Page.setFontSizes', { fontSizes: { standard, fixed: standard } });
  await page.setViewportSize({ width, height });
  await page.goto(new URL(path, address).href);
  await page.locator('[data-page]').first().waitFor();
}

async function look(path, window, lang) {
  const [, width, height, zoom = '100'] = /^(\d+)x(\d+)(?:@(\d+))?$/.exec(window);
  await open(path, Number(width), Number(height), zoom);
  await page.waitForLoadState('networkidle');
  await page.evaluate(() => document.fonts.ready);
  await page.waitForTimeout(400);
  const name = `${path.replaceAll('/', '-').slice(1) || 'home'}-${lang}-${window}`;
  await page.screenshot({ path: join(values.pictures, `${name}.png`) });
  const faults = await page.evaluate(findFaults);
  console.log([name, ...faults].join('\n  '));
}

/** Runs in the page. */
function findFaults() {
  const faults = [];
  const shown = [...document.querySelectorAll('#root *')].filter((element) => element.checkVisibility());
  for (const element of shown) {
    const style = getComputedStyle(element);
    const clips = /clip|hidden/.test(style.overflowX) && element.clientWidth > 1;
    // Typed text may be shortened, and some figures shrink to fit.
    const isTyped = element.closest('[dir=auto]') ?? element.querySelector('[dir=auto], [style*=scale]');
    const text = element.textContent.trim();
    if (
      clips &&
      !isTyped &&
      /\d/.test(text) &&
      text.length < 80 &&
      element.scrollWidth > element.clientWidth + 1
    )
      faults.push(`cut: ${text}`);
    const hasBar = element.offsetHeight - element.clientHeight > 4;
    if (/auto|scroll/.test(style.overflowX) && element.scrollWidth > element.clientWidth + 1 && !hasBar)
      faults.push(`no scrollbar: ${element.dataset.testid ?? element.className}`);
  }
  for (const list of document.querySelectorAll(
    '[data-testid="tvx-data-list.table"], [data-testid="tvx-data-list.cards"]',
  )) {
    const { top, bottom } = list.getBoundingClientRect();
    const head = list.querySelector('thead')?.getBoundingClientRect().height ?? 0;
    const rows = [...list.querySelectorAll('[data-row]')];
    const height = rows[0]?.getBoundingClientRect().height ?? 0;
    const room = Math.floor((Math.min(bottom, innerHeight) - top - head) / height);
    // The page scrolls, where the list does not.
    if (list.scrollHeight > list.clientHeight + 1 && room < Math.min(3, rows.length))
      faults.push(`room for ${room} rows`);
  }
  return [...new Set(faults)];
}
