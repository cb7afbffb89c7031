import { join } from 'node:path';
import { deviceLink } from './device-link.mjs';

/**
 * Opens the app for a person with a mouse or a finger and their own text size, in pixels, and signs them in. Names are twice as
 * long as they are stored, and amounts a hundred times as high.
 */
export async function someonesPage(browser, address, { hasTouch, textSize, phone, password }) {
  const context = await browser.newContext({ hasTouch, reducedMotion: 'reduce' });
  const page = await context.newPage();
  page.setDefaultTimeout(10_000);
  page.on('pageerror', (error) => console.error(error.stack ?? error.message));
  page.on('filechooser', async (chooser) =>
    chooser.setFiles({ name: 'photo.png', mimeType: 'image/png', buffer: await page.screenshot() }),
  );
  const browserSettings = await context.newCDPSession(page);
  await browserSettings.send('Page.setFontSizes', { fontSizes: { standard: textSize, fixed: textSize } });
  await multiplySums(page);
  await page.addInitScript({ path: join(import.meta.dirname, 'in-page/moves.js') });
  await page.route('**/in-page/*', (route) =>
    route.fulfill({ path: join(import.meta.dirname, new URL(route.request().url()).pathname) }),
  );
  const device = await deviceLink(page);
  await page.goto(address);
  await signIn(page, phone, password);
  return { page, device };
}

/** Finds the one place that rounds amounts for people: `shownAmount` in `format-money.ts`. */
async function multiplySums(page) {
  const files = new Map();
  await page.route('**/*.js', async (route) => {
    const url = route.request().url();
    if (!files.has(url)) {
      const response = await route.fetch();
      const code = await response.text();
      const body = code.replace(/(Math\.abs\(\w+\))(\+50\)\/100)/, '$1*100$2');
      files.set(url, { response, body });
    }
    await route.fulfill(files.get(url));
  });
}

async function signIn(page, phone, password) {
  const welcome = page.getByTestId('auth.welcome.login');
  const shop = page.getByRole('navigation').first();
  await welcome.or(shop).waitFor();
  if (await shop.isVisible()) return; // The device still knows who signed in before.
  await welcome.click();
  await page.getByTestId('auth.phone').fill(phone);
  await page.getByTestId('auth.login.password').fill(password);
  await page.getByTestId('auth.login.submit').click();
  const choice = page.locator('[data-testid^="auth.shop."]').first();
  await choice.or(shop).waitFor();
  if (await choice.isVisible()) await choice.click();
  // The first copy of a shop takes its time.
  await shop.waitFor({ timeout: 120_000 });
}
