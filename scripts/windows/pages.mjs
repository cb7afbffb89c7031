import { readFileSync } from 'node:fs';

const sourceOf = (path) => readFileSync(new URL(`../../src/${path}`, import.meta.url), 'utf8');

/** Pages that show nothing by themselves. */
const passing = new Set([
  '/starting',
  '/login/shop',
  '/sync/first',
  '/reports/:report',
  '/support/:ticketId',
]);

const intake = '/cases/new intake-phone=0550004455 intake-name=Nadia intake-next?';

/**
 * What people often open on a page: after its path, the test ids of what they press. `name=Nadia` is typed, `pos-item-*2` is
 * the third one whose id begins like that, and `intake-next?` is only there on a phone.
 */
const opened = [
  '/login auth.phone=0550000101 auth.login.password=atelier-amel auth.login.submit',
  '/ users.account.menu',
  '/ notification-bell',
  '/ dashboard-total-due',
  '/lock auth.lock.other_way?',
  '/cases tvx_page.overflow',
  '/cases cases-layout-board',
  '/cases/:caseId case-tab-quote',
  '/cases/:caseId case-tab-payments',
  '/cases/:caseId case-tab-timeline',
  '/cases/:caseId case-pay',
  '/cases/:caseId case-print',
  '/cases/:caseId case-next',
  '/cases/:caseId case-notify',
  '/cases/:caseId case-tab-contacts case-contact-log',
  '/cases/:caseId case-move',
  intake,
  `${intake} intake-item-0-photo-add`,
  `${intake} intake-item-0-photo-add take-photo.choose`,
  '/cash-register cash-history-*0',
  '/customers/:customerId customer-tab-payments',
  '/customers/:customerId customer-collect',
  '/customers/:customerId customer-statement-open',
  '/expenses expense-new',
  '/expenses tvx-period.custom',
  '/history history-reopen*0?',
  '/parts stock-in-open',
  '/parts/:id part-adjust',
  '/parts/:id part-label',
  '/payments payments-filter-method',
  '/quotes/:id quote-accept',
  '/quotes/:id quote-print',
  '/sales pos-item-*0 pos-item-*1 pos-item-*2 pos-item-*3 pos-item-*4',
  '/sales pos-item-*0 pos-cart-bar?',
  '/support support-new support-subject=Imprimante support-body=Bonjour support-send',
  '/used-devices/buy used-device-buy-save?',
  '/users staff-invite',
];

/** All pages of the app, and its most used dialogs. */
export function everyPage() {
  const paths = [...sourceOf('app/routes/route-table.ts').matchAll(/'(\/[^']*)'/g)].map(([, path]) => path);
  const reports = [
    ...sourceOf('features/reports/data/reports.ts').matchAll(/^ {2}'?([\w-]+)'?: \w+Report,/gm),
  ];
  return [
    ...paths.filter((path) => !passing.has(path)),
    ...reports.map(([, name]) => `/reports/${name}`),
    ...opened,
  ];
}

/** Members of the sample shop: its cashier has taken in all repairs. */
const owner = '00000000-0000-7000-8000-000000000101';
const cashier = '00000000-0000-7000-8000-000000000103';

/** The records that pages with an id show, by the path before it: those with most to read. */
const records = {
  '/cases': "SELECT id FROM cases WHERE status = 'ready_for_pickup' ORDER BY balance DESC",
  '/cases/new/success': `SELECT id FROM cases WHERE received_by = '${cashier}' ORDER BY created_at DESC`,
  '/customers': 'SELECT id FROM customers ORDER BY debt_total DESC',
  '/parts': 'SELECT id FROM parts ORDER BY length(name) DESC',
  '/quotes': "SELECT id FROM quotes WHERE status = 'sent'",
  '/sales/history': 'SELECT id FROM sales ORDER BY total DESC',
  '/settings/printers': "SELECT 'counter'",
  '/used-devices': 'SELECT id FROM used_devices',
  '/users': 'SELECT id FROM users',
};

/** The path with the id of a record: `/cases/:caseId` becomes `/cases/0195…`. */
export async function withId(path, device) {
  const [before, name] = path.split(/\/:(\w+)/);
  if (!name) return path;
  const [[id]] = await device.ask(`${records[before]} LIMIT 1`);
  return path.replace(`:${name}`, id);
}

/** A printer, as the device would know it. */
export const printers = [
  {
    id: 'counter',
    name: 'Imprimante du comptoir, à côté de la caisse',
    role: 'receipt',
    connection: 'network',
    address: '192.168.1.50:9100',
    language: 'escpos',
  },
];

const signedOut = { 'tvx.auth.session.v1': () => undefined };
const signingUp = (flow) => ({
  ...signedOut,
  'tvx.auth.signup.v1': () => JSON.stringify({ at: Date.now(), flow: { phone: '+213550000199', ...flow } }),
});

/** Pages that open only while the device keeps other secrets. */
export const secretsFor = {
  '/welcome': signedOut,
  '/login': signedOut,
  '/forgot-password': signedOut,
  '/signup/phone': signedOut,
  '/signup/otp': signingUp({
    challenge: { phone: '+213550000199', purpose: 'signup', resendAt: 0, length: 6 },
  }),
  '/signup/account': signingUp({ ticket: 'T' }),
  '/blocked': { ...signedOut, 'tvx.auth.signed_out.v1': () => 'deviceRevoked' },
  '/cases/new/success/:caseId': {
    'tvx.auth.session.v1': (session) => session.replaceAll(owner, cashier),
  },
  '/lock': { 'tvx.auth.locked': () => '1' },
  '/change-password': {
    'tvx.auth.session.v1': (session) =>
      session.replace('"password_change_required":false', '"password_change_required":true'),
  },
};
