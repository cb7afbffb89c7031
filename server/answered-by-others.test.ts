/*
 * Checks that the app takes an answer for the server's only if it really answers that request.
 * `shop.behind`, or a spy on `fetch`, puts somebody else in between: a portal's page, broken JSON,
 * silence, or the answer to an earlier request. What is asked meanwhile must end as `open`, and
 * unsynced work must stay queued. Once the line is good again, the same deeds with the same ids
 * must end as `done`, and counted rows show that nothing was stored twice. `hurry` shortens the
 * waiting and has to be undone before normal work goes on.
 */
import type { ServerResponse } from 'node:http';
import { expect, it, onTestFinished, vi } from 'vitest';
import { isOutOfReach } from '#core/api/api-error.ts';
import { authApiProvider } from '#core/auth/auth-api.ts';
import { currentSessionProvider, isOffline } from '#core/auth/session.ts';
import { signInWithPassword } from '#core/auth/sign-in-with-password.ts';
import { canReachServer } from '#core/auth/sign-out.ts';
import { LockSecretValue } from '#core/data/lock-secret-value.ts';
import { newId } from '#core/data/new-id.ts';
import { appDatabaseProvider } from '#core/db/app-database.ts';
import { countRows } from '#core/db/read-rows.ts';
import { sql } from '#core/db/sql.ts';
import { attachments } from '#core/db/tables/attachments.ts';
import { caseCycles } from '#core/db/tables/case-cycles.ts';
import { caseItems } from '#core/db/tables/case-items.ts';
import { cases } from '#core/db/tables/cases.ts';
import { customers } from '#core/db/tables/customers.ts';
import { itemSecrets } from '#core/db/tables/item-secrets.ts';
import { parts } from '#core/db/tables/parts.ts';
import { payments } from '#core/db/tables/payments.ts';
import { pendingItemSecrets } from '#core/db/tables/pending-item-secrets.ts';
import { insert } from '#core/db/write.ts';
import { exportsApiProvider } from '#core/export/exports-api.ts';
import { attachmentStoreProvider } from '#core/files/attachment-store.ts';
import { attachmentVaultProvider } from '#core/files/attachment-vault.ts';
import { sellerDocumentStoreProvider } from '#core/files/records/seller-documents.ts';
import { transfersProvider } from '#core/files/transfers.ts';
import type { Container } from '#core/providers/index.ts';
import { countUnsyncedWork } from '#core/sync/local-shop-data.ts';
import { syncEngineProvider, syncWriterProvider } from '#core/sync/sync-providers.ts';
import { syncStatusProvider } from '#core/sync/sync-status.ts';
import { appUpdateProvider } from '#core/update/app-update.ts';
import { accountApiProvider } from '#features/account/data/account-api.ts';
import { devicesApiProvider } from '#features/account/data/devices-api.ts';
import {
  customerOnlineApiProvider,
  type MergePreview,
} from '#features/customers/data/customer-online-api.ts';
import { importApiProvider } from '#features/imports/data/import-api.ts';
import { partApiProvider } from '#features/parts/data/catalogue/part-api.ts';
import { serverMoneyProvider } from '#features/payments/data/corrections/server-money.ts';
import { recordSale } from '#features/sales/data/record-sale.ts';
import { someSale } from '#features/sales/testing/some-sale.ts';
import { supportApiProvider } from '#features/support/data/support-api.ts';
import { buyDevice } from '#features/used-devices/data/buying/buy-device.ts';
import { somePurchase } from '#features/used-devices/testing/some-purchase.ts';
import { inShop } from './in-shop.ts';
import { sampleShop, sampleStaff } from './sample/sample-shops.ts';
import { supportTickets } from './store/server-tables.ts';
import { hurry } from './testing/hurry.ts';
import { minute, testShop } from './testing/test-shop.ts';

const { owner, technician, cashier } = sampleStaff;
const photo = { bytes: new Uint8Array([0xff, 0xd8, 0xff]), mime: 'image/jpeg' };
/**
 * What a Wi-Fi portal may put in the place of any answer.
 */
const page = '<!doctype html><title>Wi-Fi gratuit</title>';

/**
 * The headers are the same for each status, so even the JSON bodies go out as HTML. `location`
 * matters for the 302, which leads to a path that answers in the same way.
 */
const says = (status: number, body: string) => (response: ServerResponse) =>
  response.writeHead(status, { location: '/sign-in', 'content-type': 'text/html' }).end(body);

/**
 * Several of these statuses mean something to the app, but not with a stranger's page as their
 * body: a 401 must not end the session, nor a 426 ask for an update. The last entry never ends its
 * response, so the request stays open until the client gives up.
 */
const answers: [what: string, answer: (response: ServerResponse) => unknown][] = [
  ...[200, 302, 400, 401, 403, 404, 413, 422, 426, 429, 500, 502, 503, 511].map(
    (status): (typeof answers)[number] => [`a page with ${status}`, says(status, page)],
  ),
  ['an empty answer', says(200, '')],
  ['an empty object', says(200, '{}')],
  ['half an answer', says(200, '{"data":{"id":"0197')],
  ['an answer to something else', says(200, '{"status":"ok"}')],
  ['a success of somebody else', says(200, '{"success":true,"data":{}}')],
  ['silence', () => {}],
];

/**
 * One full round: the rows first, then the files. `transfersProvider` holds a function, hence the
 * second pair of brackets.
 */
async function sync(device: Container): Promise<void> {
  await device.read(syncEngineProvider).requestSync();
  await device.read(transfersProvider)();
}

/** A repair with a device, its photo and its unlock code, and a used device with a paper of its seller. */
async function takeIn(counter: Container, reference = 'MNT-000001'): Promise<string> {
  // One transaction, so that no sync can pick up a repair without its cycle or its device. Each
  // row needs the id of the one before.
  const ids = await counter.read(syncWriterProvider).transaction(async (tx) => {
    const customerId = await tx.create(customers, { name: 'Yasmine' });
    const times = { receivedAt: 1, statusChangedAt: 1 };
    const intake = { reference, trackingToken: reference, currency: 'DZD', customerId, ...times };
    const caseId = await tx.create(cases, intake);
    const caseCycleId = await tx.create(caseCycles, { caseId, number: 1, openedAt: 1 });
    const device = { itemIndex: 1, labelCode: `${reference}-1`, reportedProblem: 'Écran cassé' };
    return { caseId, caseItemId: await tx.create(caseItems, { ...device, caseId, caseCycleId }) };
  });
  const purpose = {
    attachableType: 'case_item',
    attachableId: ids.caseItemId,
    kind: 'photo_intake',
  } as const;
  // Returns the id of the photo, by which another device can ask for it later.
  const id = await counter.read(attachmentStoreProvider).saveImage({ ...purpose, caseId: ids.caseId }, photo);
  const code = { ...ids, tenantId: sampleShop.id, secretType: 'pin', createdAt: 1 } as const;
  const secretValue = new LockSecretValue('2580');
  // The code does not go through the sync writer. It waits in a table of its own and is counted
  // under `codes`, not `changes`.
  await counter.read(appDatabaseProvider).run(insert(pendingItemSecrets, { ...code, secretValue }));
  // The paper is sealed first, since the purchase refers to it. Together with the photo, it makes
  // two uploads.
  const paper = await counter.read(sellerDocumentStoreProvider).seal(newId(), 'id_document', photo);
  const purchase = somePurchase({ id: newId(), papers: [paper] });
  await counter.read(syncWriterProvider).transaction(buyDevice, purchase);
  return id;
}

/**
 * `open` means that nobody knows whether the server did it. Any other error becomes its text, so
 * that a failed comparison shows what went wrong.
 */
const outcomeOf = (deed: Promise<unknown>) =>
  deed.then(
    () => 'done',
    (error) => (isOutOfReach(error) ? 'open' : String(error)),
  );

// Runs once for each of the 20 answers: prepare on a good line, ask everything of the stranger,
// let the stranger answer the session's renewal too, then do it all again on a good line.
it.each(answers)(
  'takes %s for no answer, whatever it was asked, and goes on afterwards',
  async (what, answer) => {
    const shop = await testShop();
    const [counter, bench, till] = [shop.newDevice(), shop.newDevice(), shop.newDevice()];
    await shop.signIn(counter, 'owner');
    // The bench is the device that gets revoked below. The till signs in now so that it knows the
    // technician later, when no server can be asked.
    const { device: lost } = await shop.signIn(bench, 'technician');
    await shop.signIn(till, 'technician');
    const [customerId, twin] = await counter
      .read(syncWriterProvider)
      .transaction(async (tx) => [
        await tx.create(customers, { name: 'Amine' }),
        await tx.create(customers, { name: 'Amine T.' }),
      ]);
    // The server must have both customers before it can preview their merge or take a payment from
    // one.
    await sync(counter);
    const online = counter.read(customerOnlineApiProvider);
    // Fetched while the line is good, so that below only the merge itself meets the false answer.
    const preview = await online.previewMerge(customerId!, twin!);

    // Made once and outside the deeds, so that a second run repeats the same requests instead of
    // making new ones.
    const [paid, merged, written, imported] = [newId(), newId(), newId(), newId()];
    const payment = {
      customerId: customerId!,
      amount: 5000,
      method: 'cash',
      reference: '',
      note: '',
    } as const;
    const ticket = { subject: 'Aide', category: 'other', body: 'Bonjour', attachments: [] } as const;
    const list = {
      resource: 'sales',
      columns: ['number'],
      filters: {},
      format: 'csv',
      locale: 'fr',
    } as const;
    const file = new File(['Nom;Téléphone\nYasmine;0550123456'], 'clients.csv');
    // Functions, because each deed is started twice. `signIn` and `code` take a new device each
    // time, as they are asked without a session.
    const deeds: Readonly<Record<string, () => Promise<unknown>>> = {
      payment: () => counter.read(serverMoneyProvider).takeFromCustomer(payment, paid),
      merge: () => online.merge(preview, new Map(), merged),
      pin: () => counter.read(accountApiProvider).setPin('7913', owner.password),
      revoke: () => counter.read(devicesApiProvider).revoke(lost.id, { scope: 'offline_access', wipe: true }),
      export: () => counter.read(exportsApiProvider).requestTableExport(list),
      support: () => counter.read(supportApiProvider).createTicket(written, ticket),
      import: () =>
        counter
          .read(importApiProvider)
          .upload({ id: imported, type: 'customers', file, encoding: undefined }),
      signIn: () => shop.newDevice().read(authApiProvider).loginWithPassword(owner.phone, owner.password),
      code: () => shop.newDevice().read(authApiProvider).requestCode(owner.phone, 'login'),
    };
    const outcomes = async () =>
      Object.fromEntries(
        await Promise.all(Object.entries(deeds).map(async ([name, deed]) => [name, await outcomeOf(deed())])),
      );
    const everywhere = (outcome: string) =>
      Object.fromEntries(Object.keys(deeds).map((deed) => [deed, outcome]));

    const { database } = shop.context;
    // The chooser ignores the path: whatever is asked gets the same false answer.
    await shop.behind(
      () => answer,
      async () => {
        hurry(what === 'silence' ? 1000 : 100);
        // Not awaited yet: taking in a repair has to work on the device alone while the online
        // requests beside it fail.
        const taken = takeIn(counter);
        expect(await outcomes()).toEqual(everywhere('open'));
        await taken;
        await sync(counter);
        // Something did answer, often with 200, but that does not make it the server.
        expect(await canReachServer(counter)).toBe(false);
        // Whom this device knows works on as without a line.
        await signInWithPassword(till, technician.phone, technician.password);
      },
    );
    vi.restoreAllMocks();
    // The till signed in without the server, so its session is an offline one. The counter keeps
    // the session it had, whatever status the pages came with.
    expect(isOffline(till.read(currentSessionProvider))).toBe(true);
    expect(isOffline(counter.read(currentSessionProvider))).toBe(false);
    expect(counter.read(appUpdateProvider).kind).toBe('none');
    // Nothing may be struck off as sent: the photo and the seller's paper still wait, and so does
    // the unlock code.
    expect(await countUnsyncedWork(counter.read(appDatabaseProvider))).toMatchObject({
      uploads: 2,
      codes: 1,
    });

    // The session has run out meanwhile, and its renewal is answered by somebody else as well.
    shop.pass(60 * minute);
    // Only the renewal is answered falsely; `undefined` lets other requests through to the server.
    // Taken for a refusal, the answer would sign the counter out, and the syncs below could send
    // nothing.
    await shop.behind(
      (path) => (path.endsWith('/auth/refresh') ? answer : undefined),
      async () => {
        hurry();
        await sync(counter);
      },
    );
    vi.restoreAllMocks();

    // Two rounds are allowed until nothing waits any more.
    await sync(counter);
    await sync(counter);
    expect(await countUnsyncedWork(counter.read(appDatabaseProvider))).toEqual({
      changes: 0,
      uploads: 0,
      codes: 0,
    });
    expect(await outcomes()).toEqual(everywhere('done'));
    const stored = await Promise.all(
      [payments, attachments, itemSecrets, supportTickets].map((table) => countRows(database, sql`${table}`)),
    );
    // One payment and one ticket, although both were asked for twice.
    expect(stored).toEqual([1, 3, 1, 1]);
  },
);

/** A proxy that keeps what the server answers. While it `repeats`, each request gets the last answer to one of its kind. */
function keepingProxy() {
  const proxy = { repeats: false };
  const kept = new Map<string, Response>();
  // Taken before the spy is set, since calling `globalThis.fetch` from inside it would run the spy
  // again without end.
  const ask = globalThis.fetch;
  const spy = vi.spyOn(globalThis, 'fetch').mockImplementation(async (to, request) => {
    const address = String(to);
    const isQuestion = request?.method === 'GET';
    // Ids in the address of a write are blanked, so that merging one customer counts as the same
    // kind as merging another. Questions keep their full address and get an old answer only to the
    // very same one.
    const kind = isQuestion ? address : `${request?.method} ${address.replace(/[\da-f-]{36}/g, '…')}`;
    // Without a kept answer of this kind, the request goes to the server even while the proxy
    // repeats.
    const old = proxy.repeats && kept.get(kind);
    if (old) return old.clone();
    const answer = await ask(to, request);
    // A body can be read only once, so a copy is kept here and a copy of that is handed out each
    // time. Failures are not kept.
    if (answer.ok) kept.set(kind, answer.clone());
    return answer;
  });
  // Also runs when the test fails, so that no later test talks to this proxy.
  onTestFinished(() => spy.mockRestore());
  return proxy;
}

it('takes the answer to an earlier request for none to this one', async () => {
  const shop = await testShop();
  const [counter, other] = [shop.newDevice(), shop.newDevice()];
  // Has to be in place before the first round, whose answers are the ones played back in the
  // second.
  const proxy = keepingProxy();
  await shop.signIn(counter, 'owner');
  const api = other.read(authApiProvider);
  const ownShops = await api.loginWithPassword(owner.phone, owner.password);
  // The owner belongs to two shops, so the password alone gives a choice and no session. Its
  // ticket serves both rounds, each for another shop.
  if (ownShops.next !== 'chooseShop') throw new Error('expected two shops');
  const { choice } = ownShops;

  /** The same work each time, for other customers. */
  async function begin(
    reference: string,
    member: { phone: string; password: string },
    shopId: string,
    pin: string,
  ) {
    // A new one in each round, because the work ends with its device being revoked.
    const bench = shop.newDevice();
    const { device: lost } = await shop.signIn(bench, 'technician');
    const [customerId, twin, debtor] = await counter.read(syncWriterProvider).transaction(async (tx) => {
      const names = ['Amine', 'Amine T.', 'Mourad'];
      const ids = await Promise.all(names.map((name) => tx.create(customers, { name })));
      // The third customer gets a sale, so that there is something to write off.
      await recordSale(tx, someSale({ id: newId(), customerId: ids[2]! }));
      return ids;
    });
    const partId = await inShop(shop.context, sampleShop.id, (rows) =>
      rows.create(parts, { name: reference }),
    );
    await takeIn(counter, reference);
    const [paid, refunded, merged, givenUp] = [newId(), newId(), newId(), newId()];
    const [written, imported] = [newId(), newId()];
    const ticket = { subject: reference, category: 'other', body: 'Bonjour', attachments: [] } as const;
    const file = new File([`Nom;Téléphone\n${reference};0550123456`], 'clients.csv');
    const sum = { customerId: customerId!, amount: 5000, method: 'cash', reference: '' } as const;
    // Made by hand from the two ids, so that no preview has to be fetched.
    const preview = { target: { id: customerId }, source: { id: twin } } as MergePreview;
    const [money, online] = [counter.read(serverMoneyProvider), counter.read(customerOnlineApiProvider)];
    // Returned as a function with its ids already fixed: calling it again repeats the same eleven
    // requests. They run one after the other, the payment before the refund.
    return async () => [
      await outcomeOf(money.takeFromCustomer({ ...sum, note: '' }, paid)),
      await outcomeOf(money.refund({ ...sum, caseId: null, reason: 'Trop payé' }, refunded)),
      await outcomeOf(money.writeOffAll(debtor!, 'Parti', givenUp)),
      await outcomeOf(online.merge(preview, new Map(), merged)),
      await outcomeOf(counter.read(partApiProvider).deactivate(partId, { confirm: true })),
      await outcomeOf(api.loginWithPassword(member.phone, member.password)),
      await outcomeOf(api.selectShop(choice.ticket, shopId)),
      await outcomeOf(bench.read(accountApiProvider).setPin(pin, technician.password)),
      await outcomeOf(counter.read(devicesApiProvider).revoke(lost.id, { scope: 'logout' })),
      await outcomeOf(counter.read(supportApiProvider).createTicket(written, ticket)),
      await outcomeOf(
        counter
          .read(importApiProvider)
          .upload({ id: imported, type: 'customers', file, encoding: undefined }),
      ),
    ];
  }
  const done = Array(11).fill('done');
  const waiting = () => countUnsyncedWork(counter.read(appDatabaseProvider));
  // The first round goes well and leaves an answer of each kind with the proxy.
  await (await begin('MNT-000001', technician, choice.shops[0]!.id, '7913'))();
  await sync(counter);
  await sync(counter);
  expect(await waiting()).toEqual({ changes: 0, uploads: 0, codes: 0 });

  // Another member, shop, PIN and reference, so that the old answers do not fit. It is prepared
  // before the proxy repeats, since its own sign-in needs true answers.
  const work = await begin('MNT-000002', cashier, choice.shops[1]!.id, '8024');
  const before = await waiting();
  proxy.repeats = true;
  const relax = hurry();
  // Each old answer is a genuine success of this server, but for somebody or something else, so it
  // must not count.
  expect(await work()).toEqual(done.map(() => 'open'));
  await sync(counter);
  // Old answers to the sync must not strike anything off either.
  expect(await waiting()).toEqual(before);

  proxy.repeats = false;
  relax();
  expect(await work()).toEqual(done);
  await sync(counter);
  await sync(counter);
  expect(await waiting()).toEqual({ changes: 0, uploads: 0, codes: 0 });
  const made = await Promise.all(
    [payments, supportTickets].map((table) => countRows(shop.context.database, sql`${table}`)),
  );
  // Three payments and one ticket a round, although the second round's work was asked for twice.
  expect(made).toEqual([6, 2]);
});

it('copies neither the shop nor a photo from anybody else, and replaces what was kept in its place', async () => {
  const shop = await testShop();
  const [counter, bench] = [shop.newDevice(), shop.newDevice()];
  await shop.signIn(counter, 'owner');
  const id = await takeIn(counter);
  // The server must hold the repair and its photo before another device can be kept from getting
  // them.
  await sync(counter);
  const { tenant } = await shop.signIn(bench, 'owner');
  const rows = () => countRows(bench.read(appDatabaseProvider), sql`${customers}`);
  const fetchPhoto = () => bench.read(attachmentStoreProvider).bytesFor(id, 'full');
  hurry();
  // `only` reads this variable when a request comes in, so the loops below can change the answer
  // without setting up `behind` again.
  let answer = answers[0]![1];
  // The redirect's target is included, or else the 302 would lead on to the real server.
  const only = (part: string) => (path: string) =>
    path.includes(part) || path === '/sign-in' ? answer : undefined;
  await shop.behind(only('/sync/'), async () => {
    for ([, answer] of answers) {
      await sync(bench);
      // A page must not pass for an empty but successful sync: the state has to say offline, and
      // no row may appear.
      expect([bench.read(syncStatusProvider).state, await rows()]).toEqual(['offline', 0]);
    }
  });
  await shop.behind(only('/files/'), async () => {
    for ([, answer] of answers) expect(await outcomeOf(fetchPhoto())).toBe('open');
  });
  vi.restoreAllMocks();
  await sync(bench);
  expect(await rows()).toBe(1);
  // As earlier versions did.
  await bench.read(attachmentVaultProvider).write(tenant.id, id, 'full', new TextEncoder().encode(page));
  // The first reading must notice that the kept bytes are no picture and fetch the photo again.
  // The second shows that the page is gone from its place.
  for (let time = 0; time < 2; time++) expect(await fetchPhoto()).toEqual(photo.bytes);
});

it('sees by the rows whether an older server has done what it says nothing of', async () => {
  const shop = await testShop();
  const [office, counter] = [shop.newDevice(), shop.newDevice()];
  for (const device of [office, counter]) await shop.signIn(device, 'owner');
  const [one, twin] = await office
    .read(syncWriterProvider)
    .transaction(async (tx) => [
      await tx.create(customers, { name: 'Amine' }),
      await tx.create(customers, { name: 'Amine T.' }),
    ]);
  // In this order: the office sends the two customers, then the counter fetches them.
  for (const device of [office, counter]) await sync(device);
  const merge = async (device: Container) => {
    const online = device.read(customerOnlineApiProvider);
    return online.merge(await online.previewMerge(one!, twin!), new Map(), newId());
  };
  // Answers in the place of the server, so the merge is not carried out. The empty object says
  // neither yes nor no.
  const older = (path: string) => (path.endsWith('/merge') ? says(200, '{}') : undefined);
  // Both customers are still there in the rows, so the merge cannot be taken as done.
  await shop.behind(older, async () => expect(await outcomeOf(merge(counter))).toBe('open'));
  // Has to come before the office merges, while there are still two customers to compare.
  const preview = await counter.read(customerOnlineApiProvider).previewMerge(one!, twin!);
  await merge(office);
  const again = () => counter.read(customerOnlineApiProvider).merge(preview, new Map(), newId());
  // The same empty answer under a new id, but now the rows show the two as merged, so the outcome
  // is clear.
  await shop.behind(older, async () => expect(await outcomeOf(again())).toBe('done'));
});
