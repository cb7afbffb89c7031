/*
 * Takes a support ticket from the first message to its closing, in a browser as narrow as a phone.
 * The server's answer comes from `answerTickets`, which the test calls itself between the
 * customer's two messages. Along the way a send fails after it has reached the server, and the end
 * checks that this left a single ticket.
 */
import type { Page } from 'playwright-core';
import { expect, it } from 'vitest';
import { answerTickets } from '../server/support/answer-tickets.ts';
import { minute, testShop } from '../server/testing/test-shop.ts';
import { hasBrowser } from './run-app.ts';
import { newDevice } from './shop-device.ts';
import { open, press } from './steps.ts';

it.skipIf(!hasBrowser)('asks support with a picture, reads the answer, and closes the ticket', async () => {
  const shop = await testShop();
  shop.letTimePass();
  const page = await newDevice(shop.address, { width: 390 });
  await open(page, '/support');
  await press(page, 'support-new');
  await page.getByTestId('support-subject').fill('Le ticket sort vide');
  await page.getByTestId('support-body').fill("Rien ne s'imprime depuis ce matin.");
  await attach(page, 'capture.png');
  // It arrives, but nobody hears of that: it is sent again, and is one ticket all the same.
  await page.route('**/support/tickets', async (route) => {
    await route.fetch();
    await route.abort();
  });
  // A double click on top of the lost reply: neither may make a second ticket.
  await page.getByTestId('support-send').dblclick();
  await page.getByTestId('support-send-error').getByText("L'envoi a échoué").waitFor();
  await page.unroute('**/support/tickets');
  await press(page, 'support-send');
  const conversation = page.getByRole('list').locator('visible=true');
  await conversation.getByText('capture.png').waitFor();

  shop.pass(minute);
  await answerTickets(shop.context);
  await conversation.getByText('merci de nous avoir écrit').waitFor();
  await page.getByTestId('support-reply').fill('Elle est allumée.');
  await press(page, 'support-reply-send');
  await conversation.getByText('Elle est allumée.').waitFor();
  // The field has to be empty once the reply is sent, so that it is not sent again.
  expect(await page.getByTestId('support-reply').inputValue()).toBe('');

  await page.getByTestId('tvx_page.overflow').locator('visible=true').click();
  await press(page, 'support-close');
  await press(page, 'tvx-confirm-danger.confirm');
  await page.getByText('Ce ticket est fermé').waitFor();
  await page.goBack();
  // One entry is left after the double click, the failed send and the repeated one.
  await expect.poll(() => page.getByTestId(/^support-ticket-/).allInnerTexts()).toHaveLength(1);
});

async function attach(page: Page, name: string): Promise<void> {
  // Starts to wait before the press, since the event could otherwise be over before anybody
  // listens.
  const chooser = page.waitForEvent('filechooser');
  await press(page, 'support-attach');
  await (await chooser).setFiles({ name, mimeType: 'image/png', buffer: Buffer.from('picture') });
}
