import { expect, it } from 'vitest';
import { openGallery } from './open-gallery.ts';
import { hasBrowser } from './run-app.ts';

it.skipIf(!hasBrowser)(
  'ends a notice under a pointer that rests there, unless it is on its button',
  async () => {
    const page = await openGallery('snack');
    const notice = page.getByText('PAY-000412');
    const show = () => page.getByRole('button', { name: 'Encaisser' }).click();
    await page.clock.install();

    await show();
    await notice.hover();
    await page.clock.runFor(5000);
    await notice.waitFor({ state: 'detached', timeout: 20_000 });

    await show();
    await page.getByRole('button', { name: 'Imprimer le reçu' }).hover();
    await page.clock.runFor(5000);
    expect(await notice.isVisible()).toBe(true);
  },
);
