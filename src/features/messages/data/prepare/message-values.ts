/*
 * Works out the text of each placeholder that a message to a customer may contain. messageValues
 * reads the devices of all repairs concerned, fills one object with values and returns those that
 * the event declares. The amount comes from readReceivedMoney, readOfferedTotal or the billed
 * total, according to the event. The main repair alone decides status, amount, tracking link and
 * promised date, while references, devices, balance and days cover the other repairs as well.
 */
import { shownReference } from '#core/codes/case-reference.ts';
import { caseStatuses } from '#core/codes/cases.ts';
import type { MessageEvent } from '#core/codes/contacts.ts';
import { sumOf } from '#core/data/group-by.ts';
import { isJsonObject } from '#core/data/json.ts';
import { objectOf } from '#core/data/json-values.ts';
import { json, nullable, string } from '#core/db/column.ts';
import { notDeleted } from '#core/db/conditions.ts';
import type { Reader } from '#core/db/database.ts';
import type { Shaped } from '#core/db/rows.ts';
import { namesOf, sql } from '#core/db/sql.ts';
import { pick } from '#core/db/table.ts';
import { caseItems } from '#core/db/tables/case-items.ts';
import { cases } from '#core/db/tables/cases.ts';
import { deviceCategories } from '#core/db/tables/device-categories.ts';
import { isolate } from '#core/l10n/isolate.ts';
import { storedText } from '#core/l10n/stored-text.ts';
import { type Language, textIn } from '#core/l10n/text.ts';
import { currencyOf } from '#core/money/currency.ts';
import { formatMoney } from '#core/money/format-money.ts';
import { arabicDigitsSetting, dateFormatSetting } from '#core/shop/format-settings.ts';
import { shopPhonesSetting, shortNameSetting } from '#core/shop/shop-contact.ts';
import { setting, type TenantSettings } from '#core/shop/tenant-settings.ts';
import { trackingLink, trackingSetting } from '#core/shop/tracking-link.ts';
import { calendarDaysSince } from '#core/time/calendar-days.ts';
import { dayOf } from '#core/time/day.ts';
import type { Zone } from '#core/time/zone.ts';
import { type Placeholder, placeholdersOf } from '../template/placeholders.ts';
import type { MessageValues } from '../template/render-template.ts';
import { readOfferedTotal } from './offered-total.ts';
import { readReceivedMoney } from './received-money.ts';
import { devices as deviceCount, someDevice } from './texts.ts';

/** What messages to customers need to know of their shop. */
export interface MessageShop {
  readonly tenantId: string;
  readonly name: string;
  readonly locale: string | undefined;
  readonly zone: Zone;
  /** The website where customers follow their repairs. */
  readonly trackingOrigin: string;
}

/**
 * The query that loads repairs uses this shape and the functions below take their type from it, so
 * a column for a new placeholder has to be added here first.
 */
export const repairShape = {
  ...pick(cases, 'id', 'customerId', 'reference', 'currentCycle', 'currency', 'readyAt', 'promisedAt'),
  ...pick(cases, 'billedTotal', 'balance', 'trackingToken', 'trackingEnabled'),
  // Read as stored, so that a status from a later version is not mistaken for another one.
  status: string(),
};

type Repair = Shaped<typeof repairShape>;

interface Told {
  readonly event: MessageEvent;
  readonly repair: Repair;
  /** Other repairs of the customer that the message names, too. */
  readonly others: readonly Repair[];
  readonly customerName: string;
  readonly language: Language;
  readonly shop: MessageShop;
  readonly settings: TenantSettings;
  readonly now: number;
}

/**
 * An entry has the form { label: { fr: 'Prêt' } } under the key of its status. statusName checks
 * each level of it before use.
 */
const statusNamesSetting = setting('cases.status_overrides', objectOf);

/** Values that are written from left to right even in Arabic text. */
const leftToRight: readonly Placeholder[] = [
  'ref',
  'amount',
  'balance',
  'shop_phone',
  'tracking_link',
  'promised_date',
];

/** The values for the placeholders of a message, in the customer's language. */
export async function messageValues(read: Reader, told: Told): Promise<MessageValues> {
  const { event, repair, others, customerName, language, shop, settings, now } = told;
  const repairs = [repair, ...others];
  // Promise.all keeps the order of repairs, so the main repair's devices are named first,
  // whichever read ends first.
  const devices = (await Promise.all(repairs.map((one) => readDevices(read, one)))).flat();
  // Repairs with a null readyAt drop out, as flatMap flattens the empty array. If none is left,
  // firstReadyAt is undefined and the message counts no days. Without the comparator, sort would
  // compare the instants as text.
  const [firstReadyAt] = repairs.flatMap(({ readyAt }) => readyAt ?? []).sort((a, b) => a - b);
  const arabicDigits = arabicDigitsSetting.of(settings);
  const money = (centimes: number) =>
    formatMoney(centimes, language, currencyOf(repair.currency), { arabicDigits, bare: true })
      // The special spaces in printed amounts would double the price of an SMS.
      .replace(/\s/g, ' ');
  // A value that does not apply is an empty string. A negative balance counts as 0, so that it
  // cannot hide what is owed for another repair: 5,000 and -2,000 give 5,000, not 3,000.
  const all: MessageValues = {
    customer: customerName,
    ref: repairs.map(({ reference, currentCycle }) => shownReference(reference, currentCycle)).join(', '),
    device: describe(devicesToldOf(event, devices), language),
    status: statusName(repair.status, language, settings),
    shop: shortNameSetting.of(settings) ?? shop.name,
    shop_phone: shopPhonesSetting.of(settings)[0] ?? '',
    tracking_link: isTracked(repair, settings) ? trackingLink(shop.trackingOrigin, repair.trackingToken) : '',
    amount: money(await readAmount(read, told)),
    balance: money(sumOf(repairs, ({ balance }) => Math.max(0, balance))),
    days: firstReadyAt === undefined ? '' : String(calendarDaysSince(firstReadyAt, now, shop.zone)),
    promised_date: repair.promisedAt === null ? '' : dateText(repair.promisedAt, shop.zone, settings),
  };
  const said = placeholdersOf[event].map((name) => {
    const value = all[name] ?? '';
    // An empty value is not passed to isolate, so that it stays empty and can still be told from a
    // real one.
    return [name, language === 'ar' && value && leftToRight.includes(name) ? isolate(value) : value];
  });
  return Object.fromEntries(said);
}

/** Whether the customer can follow the repair on the website. */
export function isTracked({ trackingEnabled }: Pick<Repair, 'trackingEnabled'>, settings: TenantSettings) {
  // Both the shop's setting and the repair's own flag must be on. The link to a repair's documents
  // follows the same rule.
  return trackingSetting.of(settings) && trackingEnabled;
}

type Device = Awaited<ReturnType<typeof readDevices>>[number];

/**
 * Reads the devices of the current cycle only, so those of an earlier visit are not named again.
 * The left join keeps a device without a category, whose category columns are then null.
 */
function readDevices(read: Reader, { id, currentCycle }: Repair) {
  const fields = pick(caseItems, 'brand', 'model', 'decision');
  return read.all(
    sql`SELECT ${namesOf(fields, 'i')}, k.name AS category, k.name_i18n AS category_names FROM ${caseItems} i
        LEFT JOIN ${deviceCategories} k ON k.id = i.device_category_id
        WHERE i.case_id = ${id} AND i.cycle = ${currentCycle} AND ${notDeleted('i')} ORDER BY i.item_index`,
    { ...fields, category: nullable(string()), categoryNames: nullable(json()) },
  );
}

/**
 * The devices that a message is about. If some of several devices cannot be repaired, that message only names those.
 */
function devicesToldOf(event: MessageEvent, devices: readonly Device[]): readonly Device[] {
  // With three devices of which one is not_repairable, that event names just the one. If no device
  // has this decision, all are named, so that the list does not become empty.
  const lost = devices.filter(({ decision }) => decision === 'not_repairable');
  return event === 'not_repairable' && lost.length > 0 ? lost : devices;
}

function describe(devices: readonly Device[], language: Language): string {
  const t = textIn(language);
  const names = devices
    .map(({ brand, model, category, categoryNames }) => {
      // The category only serves a device with neither brand nor model. A device without any of
      // the three gives no name and is filtered out below.
      const kind = category && t(storedText(category, categoryNames));
      return [brand, model].filter(Boolean).join(' ') || kind;
    })
    .filter(Boolean);
  // One name stands alone, without a count, and no name at all gives the general word for a
  // device. From two names on, the phrase for several is used.
  if (names.length < 2) return names[0] ?? t(someDevice);
  return t(deviceCount, { count: names.length, names: names.join(', ') });
}

function statusName(status: string, language: Language, settings: TenantSettings): string {
  // An unknown status throws instead of reaching the customer as a code. As messageValues works
  // out all values for each event, this stops any message about such a repair.
  if (!caseStatuses.has(status)) throw new RangeError(`Unknown status: ${status}`);
  const change = statusNamesSetting.of(settings)[status];
  const label = isJsonObject(change) && isJsonObject(change.label) ? change.label[language] : undefined;
  return typeof label === 'string' && label.trim() ? label : textIn(language)(caseStatuses.labels[status]);
}

/**
 * Looks at the main repair alone. The billed total is returned as a plain number and the other two
 * as promises, so the caller has to await the result.
 */
function readAmount(read: Reader, { event, repair, settings }: Told): Promise<number> | number {
  if (event === 'payment_received') return readReceivedMoney(read, repair.id);
  return event === 'quote_ready' ? readOfferedTotal(read, repair.id, settings) : repair.billedTotal;
}

function dateText(instant: number, zone: Zone, settings: TenantSettings): string {
  // The day is taken in the shop's zone, because one instant can fall on different days in
  // different zones. Reversing the parts of yyyy-mm-dd gives dd/mm/yyyy, which is used for every
  // other format setting.
  const day = dayOf(instant, zone);
  return dateFormatSetting.of(settings) === 'yyyy-mm-dd' ? day : day.split('-').reverse().join('/');
}
