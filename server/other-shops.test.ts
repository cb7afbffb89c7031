/*
 * Seeds a sample shop with one row in each listed table, then calls the server's routes as the
 * owner of another shop and expects neither a trace of those rows in an answer nor a change to
 * them. The rows share a single id, which is put into the paths and bodies of the requests, so
 * searching an answer for that id is enough to find a leak. The same requests are then sent from a
 * session in the sample shop itself, which shows that they can reach data at all.
 */
import { expect, it, vi } from 'vitest';
import { authApiProvider } from '#core/auth/auth-api.ts';
import type { AuthSession } from '#core/auth/session.ts';
import { newId } from '#core/data/new-id.ts';
import type { Database } from '#core/db/database.ts';
import { syncedTables } from '#core/db/schema.ts';
import { sql } from '#core/db/sql.ts';
import type { SyncedTable } from '#core/db/table.ts';
import { attachments } from '#core/db/tables/attachments.ts';
import { caseItems } from '#core/db/tables/case-items.ts';
import { cases } from '#core/db/tables/cases.ts';
import { customers } from '#core/db/tables/customers.ts';
import { devices } from '#core/db/tables/devices.ts';
import { expenses } from '#core/db/tables/expenses.ts';
import { itemSecrets } from '#core/db/tables/item-secrets.ts';
import { parts } from '#core/db/tables/parts.ts';
import { payments } from '#core/db/tables/payments.ts';
import { suppliers } from '#core/db/tables/suppliers.ts';
import { usedDevices } from '#core/db/tables/used-devices.ts';
import { users } from '#core/db/tables/users.ts';
import { someRow } from '#core/db/test-database.ts';
import { sampleShop, sampleStaff } from './sample/sample-shops.ts';
import { createShopServer } from './shop-server.ts';
import {
  credentials,
  imports,
  keptExports,
  operations,
  serverTables,
  supportTickets,
} from './store/server-tables.ts';
import { testShop } from './testing/test-shop.ts';

/** One row of each table, all with this id, so that their references to each other are valid. */
const theirs = 'deadbeef-0000-7000-8000-000000000001';
/**
 * An entry that refers to another one comes after it: credentials after users, attachments after
 * cases, payments after customers. The id and the shop are added when the rows are built.
 */
const belongings = [
  [users, { status: 'invited' }],
  [credentials, { userId: theirs, roleId: 1 }],
  [devices, { platform: 'android' }],
  [customers, {}],
  [cases, {}],
  [caseItems, { itemIndex: 1 }],
  [itemSecrets, { secretType: 'pin' }],
  [attachments, { kind: 'document', attachableType: 'case', attachableId: theirs }],
  [payments, { customerId: theirs, type: 'deposit', amount: 1, method: 'cash' }],
  [expenses, { category: 'other', amount: 1 }],
  [parts, {}],
  [suppliers, {}],
  [usedDevices, { purchasePrice: 1 }],
  [operations, {}],
  [keptExports, { fileSize: 1 }],
  [imports, { type: 'customers', status: 'ready', strategy: 'skip' }],
  [supportTickets, { number: 1, category: 'other', status: 'open' }],
] as const;

/** All fields that the server's calls read. */
const asked = (userId: string) => ({
  ...Object.fromEntries(
    ['id', 'attachable_id', 'customer_id', 'case_id', 'supplier_id', 'target_id', 'source_id', 'user_id'].map(
      (name) => [name, theirs],
    ),
  ),
  attachable_type: 'case',
  kind: 'document',
  lines: [{ part_id: theirs, qty: 1 }],
  batch_id: newId(),
  amount: 1,
  method: 'cash',
  allocation: 'automatic',
  reason: 'Par erreur',
  reference: 'AV-1',
  confirmation: 'ANONYMISER',
  confirm: true,
  resolution: 'discard',
  scope: 'logout',
  name: 'Yasmine',
  event: 'custom',
  channel: 'sms',
  locale: 'fr',
  type: 'pin',
  value: '2580',
  pin: '2580',
  operations: syncedTables.flatMap(({ name: entity, sync }) =>
    sync.operations.map((op) => {
      // The user_id is the asking user's own, while entity_id and the customer in the changes
      // point into the sample shop. Each operation has its own op_id.
      const made = { op_id: newId(), client_ts: new Date(0).toISOString(), user_id: userId };
      return { ...made, entity, op, entity_id: theirs, changes: { customer_id: theirs } };
    }),
  ),
});

/**
 * String() turns the nested lines and operations into `[object Object]`, so they are readable for
 * the server only in the JSON body. The file is called a PNG but contains the header of a CSV
 * table.
 */
function formOf(values: object): FormData {
  const form = new FormData();
  for (const [name, value] of Object.entries(values)) form.set(name, String(value));
  form.set('file', new File(['Nom;Tél'], 'photo.png', { type: 'image/png' }));
  return form;
}

/**
 * Tables without a tenantId column are left out, because the query filters by it. The order by
 * rowid keeps two snapshots comparable with toEqual.
 */
async function rowsOfShop(database: Database): Promise<unknown> {
  const ofShops = [...syncedTables, ...serverTables].filter(({ columns }) => 'tenantId' in columns);
  const rows = ofShops.map((table) =>
    database.all(sql`SELECT * FROM ${table} WHERE tenant_id = ${sampleShop.id} ORDER BY rowid`, table),
  );
  return Promise.all(rows);
}

it('shows and changes nothing of a shop for the owner of another one, whatever they ask for', async () => {
  // Keeps whatever is logged during these many requests out of the test's output.
  vi.spyOn(console, 'error').mockImplementation(() => {});
  const shop = await testShop();
  const { database } = shop.context;
  const rows = belongings.map(([table, values]) =>
    someRow(table as SyncedTable, { ...values, id: theirs, tenantId: sampleShop.id }),
  );
  await database.batch(rows);

  // Hono lists middleware under the method ALL, which is no request to send. Logout is skipped
  // because the later requests still need the session's token.
  const calls = createShopServer(shop.context).routes.filter(
    ({ method, path }) => method !== 'ALL' && !path.endsWith('/logout'),
  );
  /** The calls whose answers contain something of that shop. */
  async function ask({ accessToken, user }: AuthSession): Promise<string[]> {
    // A set, because a path is asked twice, as JSON and as a form, but should be named once.
    const telling = new Set<string>();
    const headers = { authorization: `Bearer ${accessToken}` };
    // The role's path gets the number 1, and this has to be replaced first, since the general
    // pattern would put the shared id there too. `/parts/:id/deactivate` becomes
    // `/parts/deadbeef-…/deactivate`.
    for (const { method, path } of calls) {
      const address = `${shop.address}${path.replace('/roles/:id', '/roles/1').replace(/:\w+/g, theirs)}`;
      // fetch refuses a GET request with a body, hence the null.
      const bodies = method === 'GET' ? [null] : [JSON.stringify(asked(user.id)), formOf(asked(user.id))];
      for (const body of bodies) {
        const answer = await fetch(`${address}?from=1970-01-01&to=2026-03-01`, { method, headers, body });
        // The status does not matter: a refusal that repeats the id counts as well.
        if ((await answer.text()).includes(theirs)) telling.add(`${method} ${path}`);
      }
    }
    return [...telling];
  }

  const api = shop.newDevice().read(authApiProvider);
  const { phone, password } = sampleStaff.owner;
  const answer = await api.loginWithPassword(phone, password);
  if (answer.next !== 'chooseShop') throw new Error(answer.next);
  const { ticket, shops } = answer.choice;
  // Both sessions come from the same login and ticket. With false, it takes the first shop that is
  // not the sample shop.
  const enter = async (isOwn: boolean) => {
    const chosen = shops.find(({ id }) => (id === sampleShop.id) === isOwn)!;
    const opened = await api.selectShop(ticket, chosen.id);
    if (opened.next !== 'open') throw new Error(opened.next);
    return opened.session;
  };
  const stranger = await enter(false);
  // Taken after the rows are inserted and the stranger has entered, so that only the requests
  // themselves can make a difference. The sample shop's own owner asks last, because those
  // requests may change its rows.
  const before = await rowsOfShop(database);
  expect(await ask(stranger)).toEqual([]);
  expect(await rowsOfShop(database)).toEqual(before);
  // The owner of that shop does get answers from these calls.
  expect((await ask(await enter(true))).length).toBeGreaterThan(10);
});
