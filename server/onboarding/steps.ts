/*
 * Defines for each step of the set-up how its current answers are read and how new ones are
 * applied. Most answers go to the tenant settings through `changeSettings`. Name, address,
 * currency and registration numbers are also written to the shop record through `changeShop`, in
 * the form that papers show, so both places have to be kept in step. Answers that cannot be
 * accepted are refused with an error under the key of the field.
 */
import { wilayas } from '#core/codes/wilayas.ts';
import { invalidEmail, isEmail } from '#core/data/is-email.ts';
import { type JsonObject, readTexts } from '#core/data/json.ts';
import { optional, required } from '#core/data/json-fields.ts';
import { objectOf } from '#core/data/json-values.ts';
import { countRows } from '#core/db/read-rows.ts';
import { sql } from '#core/db/sql.ts';
import { cases } from '#core/db/tables/cases.ts';
import { payments } from '#core/db/tables/payments.ts';
import { languageCodeOf, languages, textIn } from '#core/l10n/text.ts';
import { currencies } from '#core/money/currency.ts';
import type { TenantSettings } from '#core/shop/tenant-settings.ts';
import { fieldRequired } from '#core/ui/fields/field-errors.ts';
import { documentKinds } from '#documents/document-kinds.ts';
import {
  defaultConditions,
  languagesOfOwn,
  type OnboardingStep,
  receiptSizes,
} from '#features/setup/data/index.ts';
import { nameIn } from '../accounts/fields.ts';
import { invalid, Refusal } from '../http/refusal.ts';
import { changeSettings } from '../store/change-settings.ts';
import { changeShop, readShop } from '../store/shop-record.ts';
import type { ShopWriter } from '../store/shop-writer.ts';
import { chooseRepairs, chosenRepairs } from './choose-repairs.ts';
import { presets } from './presets.ts';

interface Step {
  /** The shop's current answers, which the step shows at first. */
  read(shop: ShopWriter, settings: TenantSettings, isSaved: boolean): Promise<JsonObject>;
  /** Applies the answers. Saving them again changes nothing. */
  save(shop: ShopWriter, data: JsonObject): Promise<void>;
}

const contact = ['shop.address', 'shop.city', 'shop.wilaya', 'shop.email'];
/**
 * The keys are the labels stored with the numbers in the shop record. Their order here is the
 * order there.
 */
const registrations = { RC: 'shop.rc', NIF: 'shop.nif', NIS: 'shop.nis', AI: 'shop.ai' };
const conditions = 'documents.receipt.conditions_text';

export const steps: Readonly<Record<OnboardingStep, Step>> = {
  shop: {
    async read(shop, settings) {
      const { name } = await readShop(shop);
      return { 'shop.name': name, ...settingsNamed(settings, ['shop.phones', ...contact]) };
    },
    async save(shop, data) {
      const name = nameIn(data, 'shop.name');
      const written = textsIn(data, contact);
      const phones = readTexts(JSON.stringify(data['shop.phones']));
      const { 'shop.email': email, 'shop.wilaya': code } = written;
      // An empty email is allowed; a filled one has to be valid. These checks stand before the
      // first write of this step.
      if (email && !isEmail(email)) throw invalid({ 'shop.email': invalidEmail });
      if (phones.length === 0) throw invalid({ 'shop.phones': fieldRequired });
      await changeSettings(shop, 'shop', { ...written, 'shop.name': name, 'shop.phones': phones });
      const { locale } = await readShop(shop);
      const wilaya = wilayas.get(code ?? '');
      // Street `3 rue des Frères`, city `Kouba` and code `16` become `3 rue des Frères, Kouba,
      // Alger`. Empty parts and unknown codes drop out, and with nothing left the address is null.
      const place = [
        written['shop.address'],
        written['shop.city'],
        wilaya && textIn(languageCodeOf(locale))(wilaya),
      ];
      await changeShop(shop, { name, address: place.filter(Boolean).join(', ') || null });
    },
  },

  activity: {
    // New shops accept all kinds of devices until they choose.
    read: async (shop, _, isSaved) => (isSaved ? { presets: await chosenRepairs(shop) } : {}),
    async save(shop, data) {
      // Unknown keys are dropped silently. The step is refused when no known one remains, so a
      // shop cannot end up with no kind of device.
      const known = readTexts(JSON.stringify(data.presets)).filter((key) => key in presets);
      if (known.length === 0) throw invalid({ presets: fieldRequired });
      await chooseRepairs(shop, known);
    },
  },

  currency_documents: {
    // The usual conditions come first and are replaced as a whole by saved ones, not language by
    // language. A shop that saved Arabic alone gets no usual French text beside it.
    async read(shop, settings) {
      const { currency } = await readShop(shop);
      return {
        // In all languages, because receipts can be printed in two.
        [conditions]: defaultConditions,
        ...settingsNamed(settings, [
          'tax.enabled',
          ...Object.values(registrations),
          'documents.locale',
          conditions,
        ]),
        currency,
        currency_locked: await isCurrencyLocked(shop),
      };
    },
    async save(shop, data) {
      const { currency: before } = await readShop(shop);
      const currency = optional(data, 'currency', 'text') ?? before;
      if (!currencies.some((known) => known === currency)) throw invalid({ currency: fieldRequired });
      // Sending the current currency back passes even when it is locked, so the rest of the step
      // can still be saved.
      if (currency !== before && (await isCurrencyLocked(shop))) throw new Refusal(422, 'currency_locked');
      await changeSettings(shop, 'tax', { 'tax.enabled': required(data, 'tax.enabled', 'flag') });
      const said = objectOf(data[conditions]);
      // If the shop has wording of its own in some language, just those languages are stored, and
      // the usual texts of the others are left out. Otherwise all languages that were sent are
      // kept.
      const own = languagesOfOwn(said);
      const spoken = languages.filter((language) => language in said);
      await changeSettings(shop, 'documents', {
        ...textsIn(data, ['documents.locale']),
        [conditions]: textsIn(said, own.length > 0 ? own : spoken),
      });
      const numbers = textsIn(data, Object.values(registrations));
      await changeSettings(shop, 'shop', { ...numbers, 'shop.currency': currency });
      // The settings keep all four numbers, empty ones as null. The shop record gets the filled
      // ones: with just `shop.rc` given, it holds one entry labelled `RC`.
      const legal = Object.entries(registrations).map(([label, key]) => ({ label, value: numbers[key] }));
      await changeShop(shop, { currency, legal: JSON.stringify(legal.filter(({ value }) => value)) });
    },
  },

  printing: {
    read: async (_, settings) => {
      // One setting stands for the answer, although saving can write the size of several sections.
      const size = settings['documents.receipt.size'];
      return size === undefined ? {} : { receipt_size: size };
    },
    async save(shop, data) {
      const size = receiptSizes.find((known) => known === data.receipt_size);
      if (!size) throw invalid({ receipt_size: fieldRequired });
      await changeSettings(shop, 'documents', receiptsOn(size));
    },
  },

  team: { read: async () => ({}), save: async () => {} },
};

/** The settings that print receipts on this size of paper. Receipts without an A4 layout use A5. */
function receiptsOn(size: (typeof receiptSizes)[number]): JsonObject {
  // A receipt is recognised by having 80mm as its first size.
  const receipts = Object.values(documentKinds).filter(({ sizes }) => sizes[0] === '80mm');
  const sizes = receipts.flatMap(({ section, sizes }) => {
    // For `a4`, a receipt that offers 80mm, 58mm and A5 gets `a5`. One that offers none of the
    // wanted sizes is left out, and its setting stays as it was.
    const fitting = [size, size === 'a4' ? 'a5' : size].find((wanted) =>
      sizes.some((known) => known === wanted),
    );
    return fitting ? [[`documents.${section}.size`, fitting] as const] : [];
  });
  // Two document types share these settings. `fromEntries` keeps the last one, so the reversal gives the first type
  // priority.
  return Object.fromEntries(sizes.reverse());
}

function settingsNamed(settings: TenantSettings, keys: readonly string[]): JsonObject {
  // Missing keys are left out and not set to undefined. Callers spread the result over defaults,
  // such as the usual conditions or the owner's phone number, which an undefined value would
  // overwrite.
  return Object.fromEntries(keys.filter((key) => key in settings).map((key) => [key, settings[key]]));
}

/** The texts that were typed. Null where a field is empty. */
function textsIn(data: JsonObject, keys: readonly string[]): Readonly<Record<string, string | null>> {
  // Spaces alone count as empty. A key that was not sent gives null as well, so a save has to send
  // all fields of its step, or the omitted ones are cleared.
  return Object.fromEntries(keys.map((key) => [key, optional(data, key, 'text')?.trim() || null]));
}

/** Once something was sold, the currency is fixed. */
async function isCurrencyLocked({ tx, tenantId }: ShopWriter): Promise<boolean> {
  // Counts repairs as well as payments, whatever their state. One row in either table locks the
  // currency.
  const known = [cases, payments].map((table) => countRows(tx, sql`${table} WHERE tenant_id = ${tenantId}`));
  return (await Promise.all(known)).some((count) => count > 0);
}
