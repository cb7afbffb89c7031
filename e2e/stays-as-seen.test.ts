/*
 * Plays a colleague who changes data while somebody is about to press, and checks that a finger on
 * its way presses nothing else and that a yes does not carry over to other figures. `meanwhile`
 * writes on the server and returns once the device has asked for the change; the callers then look
 * for it on the page. `aimAt` and `aimBelowBanners` have to come before the change, as they note
 * the point and start to watch; what they return is asked afterwards. The first test is one long
 * run on shared data, so its parts depend on their order.
 */
import type { Locator, Page } from 'playwright-core';
import { expect, it } from 'vitest';
import { newId } from '#core/data/new-id.ts';
import { caseItems } from '#core/db/tables/case-items.ts';
import { cases } from '#core/db/tables/cases.ts';
import { cashSessions } from '#core/db/tables/cash-sessions.ts';
import { customers } from '#core/db/tables/customers.ts';
import { deviceCategories } from '#core/db/tables/device-categories.ts';
import { messages } from '#core/db/tables/messages.ts';
import { parts } from '#core/db/tables/parts.ts';
import { quoteItems } from '#core/db/tables/quote-items.ts';
import { quoteLines } from '#core/db/tables/quote-lines.ts';
import { quotes } from '#core/db/tables/quotes.ts';
import { saleLines } from '#core/db/tables/sale-lines.ts';
import { sales } from '#core/db/tables/sales.ts';
import { inShop } from '../server/in-shop.ts';
import { sampleShop, sampleStaff } from '../server/sample/sample-shops.ts';
import type { ShopWriter } from '../server/store/shop-writer.ts';
import { type TestShop, testShop } from '../server/testing/test-shop.ts';
import { hasBrowser } from './run-app.ts';
import { newDevice } from './shop-device.ts';
import { lockAndReturn, prepareLock } from './sign-in.ts';
import { open, press, says } from './steps.ts';

const branchId = sampleShop.branches[0].id;
/**
 * Fixed ids for the customer and three repairs. The loop near the end of the first test takes 5
 * and 6 for its own repairs, so no number comes twice.
 */
const [customerId, agreedId, offeredId, olderId] = [1, 2, 3, 4].map((time) => newId(time)) as [
  string,
  string,
  string,
  string,
];

it.skipIf(!hasBrowser)(
  'leaves what somebody is about to press as they see it, whatever arrives',
  async () => {
    const shop = await testShop();
    shop.letTimePass();
    const { now } = shop.context;
    await inShop(shop.context, sampleShop.id, async (writer) => {
      await writer.create(customers, { id: customerId, name: 'Zoubida' });
      // Amounts are in hundredths: this repair is agreed at 600 000, which is 6 000 DA, and the
      // next one is offered at 5 000 DA.
      await addRepair(writer, agreedId, now(), 'quote_accepted');
      await addRepair(writer, offeredId, now(), 'inspected');
    });
    const page = await newDevice(shop.address, { width: 1280 });
    page.setDefaultTimeout(15_000);

    // The repair that a payment is for.
    await open(page, `/customers/${customerId}`);
    await page.getByRole('tab', { name: 'Paiements' }).click();
    await press(page, 'customer-payments-add');
    await press(page, 'customer-payment-choose');
    const chosen = page.getByTestId(`customer-payment-case-${agreedId}`);
    await expect.poll(() => chosen.isChecked()).toBe(true);
    // This repair came in 1 000 seconds before now, so it may be listed ahead of the chosen one.
    // Waiting for its row makes sure that the check below sees the list with both.
    await meanwhile(shop, (writer) => addRepair(writer, olderId, now() - 1_000_000, 'quote_accepted'));
    await page.getByTestId(`customer-payment-case-${olderId}`).waitFor();
    expect.soft(await chosen.isChecked(), 'repair').toBe(true);

    // What the customer agreed to leave with the shop.
    await open(page, `/cases/${agreedId}`);
    await press(page, 'case-pay');
    // 7 000 DA against the agreed 6 000 is 1 000 too much, and the tick says yes to that. Once the
    // price falls to 1 000 DA, 6 000 would be too much, so the tick has to go.
    await page.getByTestId('payment-amount').fill('7000');
    await page.getByTestId('payment-overpayment-confirm').check();
    await meanwhile(shop, (writer) => price(writer, agreedId, { agreedPrice: 100_000 }));
    await expect.poll(() => page.getByTestId('payment-quick-100000').count()).toBe(1);
    await expect.poll(() => page.getByTestId('payment-overpayment-confirm').isChecked()).toBe(false);

    // What the next press does.
    await open(page, `/cases/${agreedId}`);
    const next = page.getByTestId('case-next').locator('visible=true');
    await next.waitFor();
    const isStepPressed = await aimAt(next);
    await meanwhile(shop, (writer) => writer.update(cases, agreedId, { status: 'in_progress' }));
    expect.soft(await isStepPressed(), 'next step').toBe(false);
    // A trial click waits until the button can be pressed but does not press it. So the button has
    // to work again after the change, and the status stays as it is.
    await next.click({ trial: true });

    // What the customer may owe when they leave.
    await meanwhile(shop, (writer) => writer.update(cases, agreedId, { status: 'ready_for_pickup' }));
    // The label tells that the new status has arrived; a press before that would be for another
    // step.
    await next.filter({ hasText: 'Remettre' }).click();
    await page.getByTestId('handover-leave-debt').check();
    // No payment was sent above, so the debt grows from 1 000 to 2 000 DA, while the tick was for
    // the smaller one.
    await meanwhile(shop, (writer) => price(writer, agreedId, { agreedPrice: 200_000 }));
    await says(page, 'handover-remaining', '2 000 DA');
    expect.soft(await page.getByTestId('handover-leave-debt').isChecked(), 'debt').toBe(false);

    // Whom a message goes to.
    const firstId = await meanwhile(shop, (writer) => addMessage(writer, 'Premier'));
    await meanwhile(shop, (writer) => addMessage(writer, 'Second'));
    await open(page, '/cases/to-send');
    // Makes sure that the first message is the one aimed at. Once it is marked as sent, the second
    // may take its place under the finger.
    const send = page.getByTestId('to-send-next').filter({ hasText: 'Premier' });
    await send.waitFor();
    const isMessageSent = await aimAt(page.getByTestId('to-send-next'));
    await meanwhile(shop, (writer) => writer.update(messages, firstId, { status: 'sent' }));
    expect.soft(await isMessageSent(), 'message').toBe(false);

    // What is sold.
    const [cableId, coverId] = await meanwhile(shop, async (writer) => {
      const ids = [
        await writer.create(parts, { name: 'Câble', sellPrice: 50_000 }),
        await writer.create(parts, { name: 'Coque', sellPrice: 50_000 }),
      ];
      // The cable leads by 2 sold to 1, until five more covers make it 2 to 6.
      await addSale(writer, ids[0]!, 2, now());
      await addSale(writer, ids[1]!, 1, now());
      return ids;
    });
    await open(page, '/sales');
    await page.getByTestId(`pos-item-${coverId}`).waitFor();
    // Watches the parent, since tiles can change places within it: a hit on another tile would
    // count as a press too.
    const isArticleSold = await aimAt(page.getByTestId(`pos-item-${cableId}`), '..');
    await meanwhile(shop, (writer) => addSale(writer, coverId!, 5, now()));
    expect.soft(await isArticleSold(), 'article').toBe(false);

    // The price that the customer said yes to.
    await open(page, `/cases/${offeredId}`);
    await press(page, 'case-next');
    const accepts = page.getByTestId('decision-1-accept');
    await accepts.click();
    await meanwhile(shop, (writer) => price(writer, offeredId, { proposedPrice: 900_000 }));
    // `isPressed` reads the state once, so the new price has to be on the screen first.
    await page.getByRole('dialog').getByText('9 000').first().waitFor();
    expect.soft(await isPressed(page, 'decision-1-accept'), 'price').toBe(false);

    // The total of a quote that the customer said yes to.
    const lineId = await meanwhile(shop, (writer) => addQuote(writer, offeredId, now()));
    const phoneId = await meanwhile(shop, (writer) => addQuotedPhone(writer, offeredId));
    await open(page, `/quotes/${offeredId}/edit`);
    // The line is typed under the device that the colleague then removes, so the form has to tell
    // what is lost with it.
    await page.getByTestId(/^quote-device-0.*-add-free$/).click();
    await page.getByTestId(/^quote-device-0.*-name$/).fill('Nappe');
    await meanwhile(shop, (writer) => writer.delete(quoteItems, phoneId));
    await page.getByTestId('form-loss').waitFor();

    await open(page, `/quotes/${offeredId}`);
    await press(page, 'quote-accept');
    await press(page, 'quote-channel-call');
    // The channel is already chosen when the line goes from 5 000 to 9 000 DA. The submit has to
    // stop and name the old total, and the quote is accepted after a second yes.
    await meanwhile(shop, (writer) => writer.update(quoteLines, lineId, { unitPrice: 900_000 }));
    await press(page, 'quote-decision-submit');
    await says(page, 'changed-meanwhile', 'Avant : 5 000 DA');
    await press(page, 'changed-go-on');
    await page.getByTestId('quote-status-accepted').waitFor();

    // What is below a warning that comes up.
    await meanwhile(shop, (writer) => writer.update(caseItems, offeredId, { serialImei: 'F2LX7Q' }));
    await open(page, '/used-devices/buy');
    await page.getByTestId('used-device-imei').fill('F2LX7Q');
    // Holding the button for 300 ms gives the warning time to come up between press and release.
    await page.getByTestId('used-device-condition-dent').click({ delay: 300 });
    await page.getByTestId('used-device-imei-warning').waitFor();
    expect.soft(await isPressed(page, 'used-device-condition-dent'), 'condition').toBe(true);

    // The session that is being counted.
    await open(page, '/cash-register');
    await page.getByTestId('cash-open-float').fill('5000');
    await page.getByTestId('cash-open-submit').click();
    await page.getByTestId('cash-counted').fill('4900');
    // A second session, opened a second later with 1 000 DA, must not replace the one being
    // counted, whose expected cash is its own float of 5 000 DA.
    const opened = {
      number: '',
      openedBy: sampleStaff.owner.id,
      openedAt: now() + 1000,
      currency: 'DZD',
      branchId,
    };
    await meanwhile(shop, (writer) => writer.create(cashSessions, { ...opened, openingFloat: 100_000 }));
    await page.getByTestId('cash-also-open').waitFor();
    expect.soft(await page.getByTestId('cash-counted').inputValue(), 'count').toContain('4');
    await says(page, 'cash-expected', '5 000 DA');

    // The repair that is opened, from the list and from the board.
    await open(page, '/cases');
    for (const [place, repair] of ['tvx-data-list.row.', 'case-'].entries()) {
      if (place > 0) await press(page, 'cases-layout-board');
      // Watches the nearest grid around a row, or the nearest ul around a card, because the new
      // repair is put in beside the one aimed at.
      const isRepairOpened = await aimAt(
        page.getByTestId(`${repair}${olderId}`),
        'xpath=ancestor::*[@role="grid" or self::ul][1]',
      );
      // Further back than what is there: 2 000 seconds ago for the list and 4 000 for the board,
      // against 1 000 for the repair aimed at.
      const cameIn = now() - 2_000_000 * (place + 1);
      await meanwhile(shop, (writer) => addRepair(writer, newId(place + 5), cameIn, 'quote_accepted'));
      expect.soft(await isRepairOpened(), repair).toBe(false);
    }
    await open(page, '/cash-register');

    // What the word that the connection is lost pushes down.
    const isPushedPressed = await aimBelowBanners(page.getByTestId('cash-more-200000'));
    // With requests to the shop broken off, the nudge makes the device try to sync and fail, which
    // is how it finds the connection lost.
    await page.context().route(`${shop.address}/**`, (route) => route.abort());
    shop.context.channels.nudge(sampleShop.id, now(), undefined);
    expect.soft(await isPushedPressed(), 'below a banner').toBe(false);
  },
);

it.skipIf(!hasBrowser)('takes no yes for one to another price, also after the app was locked', async () => {
  const shop = await testShop();
  shop.letTimePass();
  await inShop(shop.context, sampleShop.id, async (writer) => {
    await writer.create(customers, { id: customerId, name: 'Zoubida' });
    await addRepair(writer, offeredId, shop.context.now(), 'inspected');
  });
  const page = await newDevice(shop.address, { width: 1280 });
  page.setDefaultTimeout(15_000);
  await prepareLock(page);

  await open(page, `/cases/${offeredId}`);
  await press(page, 'case-next');
  await press(page, 'decision-1-accept');
  await lockAndReturn(page);
  await meanwhile(shop, (writer) => price(writer, offeredId, { proposedPrice: 900_000 }));
  // Goes back by the app's own buttons: `open` would load the page anew and drop what it holds in
  // memory, which is where an old yes could linger.
  await page.getByRole('navigation').getByRole('button', { name: 'Réparations' }).click();
  await page.getByTestId('cases-list').getByText('Zoubida').click();
  await press(page, 'case-next');
  await page.getByRole('dialog').getByText('9 000').first().waitFor();
  await expect.poll(() => isPressed(page, 'decision-1-accept')).toBe(false);
});

/**
 * A missing attribute becomes the text null here, so a control that has just one of the two works:
 * truenull counts as pressed, nullfalse does not.
 */
const isPressed = (page: Page, testId: string) =>
  page.getByTestId(testId).evaluate((chip) => /true/.test(`${chip.ariaPressed}${chip.ariaChecked}`));

/** Tells whether a finger on its way to a button presses something once what is `around` it has just changed. */
async function aimAt(button: Locator, around = 'xpath=.'): Promise<() => Promise<boolean>> {
  await button.scrollIntoViewIfNeeded();
  // Measured after scrolling and relative to the window, as elementFromPoint needs it. A button 80
  // wide at x 100 is aimed at 140.
  const { x, y, width, height } = (await button.boundingBox())!;
  // The promise is wrapped in an object because evaluateHandle would wait for a bare one, and the
  // change that settles it comes later.
  const aimed = await button.locator(around).evaluateHandle(
    (box, [left, top]) => ({
      isHit: new Promise<boolean>((resolve) => {
        // A promise settles once, so the first change decides. Outside the window elementFromPoint
        // gives null, which counts as no hit.
        const look = () => resolve(box.contains(document.elementFromPoint(left, top)));
        // Text and added or removed nodes are watched, attributes are not. Without such a change
        // the promise stays open and the caller keeps waiting.
        new MutationObserver(look).observe(box, { subtree: true, characterData: true, childList: true });
      }),
    }),
    [x + width / 2, y + height / 2] as const,
  );
  return () => aimed.evaluate(({ isHit }) => isHit);
}

/** Tells whether a finger on its way to a button presses anything in the page once that has moved. */
async function aimBelowBanners(button: Locator): Promise<() => Promise<boolean>> {
  await button.scrollIntoViewIfNeeded();
  const aimed = await button.evaluateHandle((element) => {
    const { x, y, width, height } = element.getBoundingClientRect();
    // The button has to be inside an element with data-page. A hit on anything in that page
    // counts, not just on the button.
    const page = element.closest<HTMLElement>('[data-page]')!;
    const before = page.offsetHeight;
    return {
      isHit: new Promise<boolean>((resolve) => {
        const look = () => resolve(page.contains(document.elementFromPoint(x + width / 2, y + height / 2)));
        // A ResizeObserver also reports when it starts to observe; the comparison with the first
        // height skips that report.
        new ResizeObserver(() => page.offsetHeight !== before && look()).observe(page);
      }),
    };
  });
  return () => aimed.evaluate(({ isHit }) => isHit);
}

/** What a colleague does, which the device hears of as soon as it is connected. */
async function meanwhile<T>(
  { context, requests }: TestShop,
  work: (shop: ShopWriter) => Promise<T>,
): Promise<T> {
  const made = await inShop(context, sampleShop.id, work);
  // An update without values, made after the work, gives the version to tell the device about. It
  // needs the customer, so the tests create that one first.
  const version = await inShop(context, sampleShop.id, (shop) => shop.update(customers, customerId, {}));
  const pulls = () => requests.filter((request) => request.includes('/sync/pull')).length;
  // Counted after both writes, so that a pull from before them does not pass for the answer.
  const before = pulls();
  const hasHeard = () => {
    // Nudges again on each try, in case the device was not connected yet. A pull shows that the
    // device has asked, not that the page shows the result.
    context.channels.nudge(sampleShop.id, version, undefined);
    return pulls() > before;
  };
  await expect.poll(hasHeard, { timeout: 10_000 }).toBe(true);
  return made;
}

/**
 * Takes the id of a repair for that of its device, which works because `addRepair` gives both the
 * same.
 */
function price(
  shop: ShopWriter,
  caseId: string,
  prices: { agreedPrice: number } | { proposedPrice: number },
) {
  return shop.update(caseItems, caseId, prices);
}

async function addRepair(
  shop: ShopWriter,
  id: string,
  receivedAt: number,
  status: 'quote_accepted' | 'inspected',
): Promise<void> {
  const intake = { receivedAt, statusChangedAt: receivedAt, currency: 'DZD', trackingToken: id };
  await shop.create(cases, { ...intake, id, reference: `MNT-${id.slice(-6)}`, status, customerId, branchId });
  const device = {
    id,
    caseId: id,
    caseCycleId: id,
    itemIndex: 1,
    labelCode: id,
    branchId,
    diagnosis: 'Dalle',
  };
  // An inspected repair still waits for an answer to 5 000 DA; the other has its yes to 6 000.
  const answer =
    status === 'inspected'
      ? ({ proposedPrice: 500_000 } as const)
      : ({ decision: 'accepted', agreedPrice: 600_000 } as const);
  await shop.create(caseItems, { ...device, ...answer, reportedProblem: 'Écran cassé' });
}

/** For 5,000 DA. Gives its line. */
async function addQuote(shop: ShopWriter, id: string, issuedAt: number): Promise<string> {
  const quote = { number: 'DEV-1', status: 'sent', validUntil: '2026-12-31', currency: 'DZD' } as const;
  await shop.create(quotes, { ...quote, id, issuedAt, customerId, branchId });
  return shop.create(quoteLines, { quoteId: id, lineIndex: 0, name: 'Écran', qty: 1, unitPrice: 500_000 });
}

async function addQuotedPhone(shop: ShopWriter, quoteId: string): Promise<string> {
  const deviceCategoryId = await shop.create(deviceCategories, { name: 'Téléphone' });
  return shop.create(quoteItems, { quoteId, itemIndex: 1, deviceCategoryId, reportedProblem: 'Écran' });
}

async function addMessage(shop: ShopWriter, name: string): Promise<string> {
  const message = { channel: 'whatsapp', transport: 'whatsapp_link', locale: 'fr', body: 'Prêt' } as const;
  // Each message gets a customer of its own, whose name tells it from the others, as the body is
  // the same.
  const to = { customerId: await shop.create(customers, { name }), toAddress: '+213779912837' };
  return shop.create(messages, { ...message, ...to });
}

async function addSale(shop: ShopWriter, partId: string, qty: number, soldAt: number): Promise<void> {
  // Two pieces at 500 DA make 100 000, or 1 000 DA, in the sale and in its line alike.
  const total = qty * 50_000;
  const saleId = await shop.create(sales, {
    number: `VTE-${soldAt}`,
    total,
    soldAt,
    currency: 'DZD',
    branchId,
  });
  await shop.create(saleLines, { saleId, partId, name: 'Article', qty, unitPrice: 50_000, lineTotal: total });
}
