/*
 * Tries the forms and dialogs of the gallery the way hurried people use them. The tests cover
 * where the focus goes after an error, a payment whose first answer is lost, what fields do with
 * pasted text, a form in steps on a phone, and presses that arrive while a dialog closes. Each
 * test opens its own gallery page and reads the result from the focus, the field values and the
 * messages.
 */
import { expect, it } from 'vitest';
import { openGallery } from './open-gallery.ts';
import { hasBrowser } from './run-app.ts';
import { enterAfterScan } from './steps.ts';

it.skipIf(!hasBrowser)('takes people to what has to be corrected, and books a payment once', async () => {
  const page = await openGallery('form/form');
  const focused = () => page.evaluate(() => document.activeElement?.getAttribute('data-testid'));
  const save = page.getByTestId('save');
  const message = page.getByTestId('form-error-summary');

  await save.click();
  // The first wrong field gets the focus. The five are the ones filled in next: name, phone,
  // language, date and consent.
  expect([await focused(), await message.textContent()]).toEqual(['name', '5 champs à corriger']);

  await page.getByTestId('name').fill('x');
  await page.getByTestId('phone').fill('0555123456');
  await page.getByTestId('language').click();
  await page.getByRole('option', { name: 'Français' }).click();
  await page.getByTestId('since').click();
  await page.locator('[data-testid^=day-]').first().click();
  await page.getByTestId('agrees').check();
  await save.click();
  await page.getByText('Refusé : x').waitFor();
  expect(await focused()).toBe('name');
  // Nothing on the page shows this field.
  expect(await message.textContent()).toContain('NIF : 15 chiffres'); // in the server's own words

  // Changing the refused value has to take its message away at once, without another save.
  await page.getByTestId('name').fill('Amel');
  expect(await page.getByText('Refusé : x').count()).toBe(0);

  // The answer to the first try is lost.
  await page.getByTestId('payment').click();
  await page.getByTestId('note').focus();
  // The Enter that a scanner sends after its digits must not submit the form.
  expect(await enterAfterScan(page)).toBe('ignored');
  await page.getByTestId('note').fill('Acompte');
  await page.getByTestId('note').press('Enter');
  // Too late: what becomes of the payment is told in the dialog.
  await page.keyboard.press('Escape');
  await page.getByText('Le serveur met trop de temps').waitFor();
  // It closes slowly enough for whoever presses once more.
  await page.addStyleTag({ content: ':root { --motion: 2s }' });
  // The promise is not awaited yet: the observer has to be in place before Enter is pressed, to
  // catch the focus at the very moment the count changes.
  const focusWhenBooked = page.getByTestId('payments').evaluate(
    (count) =>
      new Promise((tell) => {
        new MutationObserver(() => tell(document.activeElement?.getAttribute('data-testid'))).observe(count, {
          subtree: true,
          characterData: true,
        });
      }),
  );
  await page.getByTestId('note').press('Enter');
  expect(await focusWhenBooked).not.toBe('note');
  // The dialog is still closing, and this further Enter must not book again.
  await page.keyboard.press('Enter');
  await page.getByTestId('note').waitFor({ state: 'detached' });
  await page.getByTestId('payment').click();
  await page.getByTestId('keep').click();
  await page.getByTestId('keep').waitFor({ state: 'detached' });
  // Two tries and one Enter too many make one payment.
  expect(await page.getByTestId('payments').textContent()).toBe('1');
});

it.skipIf(!hasBrowser)('keeps what is typed or pasted as it is, or says what is wrong with it', async () => {
  const page = await openGallery('form/form');
  // insertText puts the text in at the caret and tells the page of it as typing would, so a second
  // call adds to what is there.
  const paste = (field: string, text: string) =>
    page.getByTestId(field).evaluate((input: HTMLInputElement, pasted) => {
      input.focus();
      document.execCommand('insertText', false, pasted);
    }, text);
  const shown = (field: string) => page.getByTestId(field).inputValue();

  await paste('credit', '2500/3000');
  expect(await shown('credit')).toBe('2500/3000');
  await page.getByText('Montant invalide.').waitFor();

  // The two characters around the name are invisible marks for the direction of text, which must
  // not be kept.
  await paste('name', '\u202aZoubida\u202c');
  expect(await shown('name')).toBe('Zoubida');

  await paste('customer-note', 'Passe le soir');
  // 13 characters and 45 more make 58, over the limit of 40. The addition is refused as a whole,
  // not cut to fit; the shorter one below makes 28 and takes the message away.
  await paste('customer-note', ', mais jamais le vendredi ni les jours fériés');
  expect(await shown('customer-note')).toBe('Passe le soir');
  await page.getByText('Au plus 40 caractères.').waitFor();
  await paste('customer-note', ', sauf vendredi');
  expect(await shown('customer-note')).toBe('Passe le soir, sauf vendredi');
  expect(await page.getByText('Au plus 40 caractères.').count()).toBe(0);
});

it.skipIf(!hasBrowser)(
  'asks step by step on a phone, and brings up the step of what is missing',
  async () => {
    const page = await openGallery('form-steps');
    await page.setViewportSize({ width: 390, height: 800 });
    // getAttribute() fails when several elements match, so this also holds that one step is
    // visible at a time.
    const shown = () =>
      page
        .getByTestId(/^purchase-step-\d$/)
        .locator('visible=true')
        .getAttribute('data-testid');
    const focused = () => page.evaluate(() => document.activeElement?.getAttribute('data-testid'));

    // Steps can be passed while empty; only saving checks them, and goes back to the first that
    // lacks something.
    await page.getByTestId('purchase-next').click();
    await page.getByTestId('purchase-next').click();
    await page.getByTestId('purchase-save').click();
    await expect.poll(focused).toBe('model');
    expect(await shown()).toBe('purchase-step-0');

    await page.getByTestId('model').fill('Galaxy A54');
    await page.getByTestId('price').fill('20000');
    await page.getByTestId('purchase-next').click();
    await page.getByTestId('seller').fill('Karim Haddad');
    await page.getByTestId('purchase-next').click();
    await page.getByTestId('of-age').check();
    await page.getByTestId('purchase-save').click();
    // The last step is complete now, but the photo is missing in the one before, so that step has
    // to come up again.
    await expect.poll(focused).toBe('id-photo-add');
    expect(await shown()).toBe('purchase-step-1');
  },
);

it.skipIf(!hasBrowser)('presses nothing below a dialog that the first of two presses closes', async () => {
  const page = await openGallery('modal/modal');
  const dialog = page.getByRole('dialog');
  const cancel = dialog.getByRole('button', { name: 'Annuler' });
  // The browser reports clickCount as the detail of the click, so 2 marks the second press of a
  // double click. The mouse stays where hover() has put it.
  const press = async (nth: number) => {
    await page.mouse.down({ clickCount: nth });
    await page.mouse.up({ clickCount: nth });
  };
  await page.getByTestId('size-m').click();
  await cancel.hover();
  await press(1);
  await dialog.waitFor({ state: 'detached' });
  // Tells the detail of the first click that reaches the page. The second half of the double click
  // would give 2; the 1 expected below shows that it was swallowed and that a new press counts
  // again.
  const pressedBelow = page.evaluate(
    () => new Promise((tell) => addEventListener('click', ({ detail }) => tell(detail))),
  );
  await press(2);
  await press(1);
  expect(await pressedBelow).toBe(1);

  // On a phone, a field with the focus brings up the keyboard.
  await page.addStyleTag({ content: ':root { --motion: 2s }' });
  await page.getByTestId('size-m').click();
  // The place of the field is measured before the dialog starts to close; the press then lands on
  // it during the two seconds of closing.
  const { x, y } = (await dialog.getByRole('textbox').first().boundingBox())!;
  await cancel.click();
  await page.mouse.click(x + 9, y + 9);
  expect(await page.evaluate(() => document.activeElement?.tagName)).not.toBe('INPUT');
});
