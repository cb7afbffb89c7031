/*
 * Turns an event of a repair into the text for its customer. prepareMessage and renderWithDocument
 * both begin with readTold, which loads the repairs, the customer and the settings and gets the
 * placeholder values from messageValues; then they find a template and render it. prepareMessage
 * writes the texts for both channels and only notes that a document link is lacking, while
 * renderWithDocument writes one text and gets the link from its caller's function. Both return
 * undefined if the main repair is not among the shop's live rows.
 */
import type { MessageEvent } from '#core/codes/contacts.ts';
import { liveRowsOf } from '#core/db/conditions.ts';
import type { Reader } from '#core/db/database.ts';
import { sql } from '#core/db/sql.ts';
import { pick } from '#core/db/table.ts';
import { cases } from '#core/db/tables/cases.ts';
import { customers } from '#core/db/tables/customers.ts';
import { isolate } from '#core/l10n/isolate.ts';
import { type Language, languages } from '#core/l10n/text.ts';
import { readTenantSettings } from '#core/shop/tenant-settings.ts';
import type { MessageChannel } from '../message-settings.ts';
import { findTemplate, type MessageTemplate } from '../template/find-template.ts';
import { isNamedIn, type MessageValues, renderTemplate } from '../template/render-template.ts';
import { isTracked, type MessageShop, messageValues, repairShape } from './message-values.ts';
import { findRecipients } from './recipients.ts';

/** A message to the customer of a repair, ready to be checked and sent. */
export interface PreparedMessage {
  readonly event: MessageEvent;
  readonly language: Language;
  readonly caseId: string;
  /** The customer's other repairs that it names. */
  readonly alsoAbout: readonly string[];
  readonly customerId: string;
  /** The phone numbers that can receive messages, the main one first. Can be empty. */
  readonly recipients: readonly string[];
  readonly texts: Readonly<Record<MessageChannel, PreparedText>>;
}

interface PreparedText extends MessageTemplate {
  /** Its link to the repair's documents is missing, as only the server knows it. */
  readonly lacksLink: boolean;
}

interface Wanted {
  readonly caseId: string;
  /** Other repairs of the customer that the message names, too. */
  readonly alsoAbout?: readonly string[] | undefined;
  readonly event: MessageEvent;
  readonly now: number;
}

/** Returns undefined if the repair does not exist. */
export async function prepareMessage(
  read: Reader,
  shop: MessageShop,
  wanted: Wanted,
): Promise<PreparedMessage | undefined> {
  const told = await readTold(read, shop, wanted);
  if (!told) return undefined;
  const { repair, others, customer, language, values } = told;
  const { caseId, event } = wanted;
  // This is about several repairs, not several devices: one repair with two devices does not
  // count.
  const isAboutSeveral = others.length > 0;
  const textFor = async (channel: MessageChannel): Promise<PreparedText> => {
    const asked = { tenantId: shop.tenantId, event, language, channel, isAboutSeveral };
    const { id, body } = await findTemplate(read, asked);
    // The template is searched before rendering, because the placeholder is no longer in the
    // finished text.
    return { id, body: renderTemplate(body, values), lacksLink: isNamedIn(body, 'document_link') };
  };
  const [whatsapp, sms] = await Promise.all([textFor('whatsapp'), textFor('sms')]);
  return {
    event,
    language,
    caseId,
    alsoAbout: others.map(({ id }) => id),
    customerId: repair.customerId,
    recipients: await findRecipients(read, repair.customerId, customer?.primaryPhone ?? null),
    texts: { whatsapp, sms },
  };
}

/** Writes one text of a message again, with the link to the repair's documents. */
export async function renderWithDocument(
  read: Reader,
  shop: MessageShop,
  {
    language,
    channel,
    ...wanted
  }: Wanted & { readonly language: Language; readonly channel: MessageChannel },
  documentLink: (trackingToken: string) => string,
): Promise<string | undefined> {
  // The given language wins over the customer's present one, so that the text is written again in
  // the language the caller asked for.
  const told = await readTold(read, shop, wanted, language);
  if (!told) return undefined;
  const isAboutSeveral = told.others.length > 0;
  const asked = { ...wanted, tenantId: shop.tenantId, language, channel, isAboutSeveral };
  const template = await findTemplate(read, asked);
  // For a repair that the customer may not follow, documentLink is not called and the placeholder
  // stays empty.
  const link = isTracked(told.repair, told.settings) ? documentLink(told.repair.trackingToken) : '';
  // The link is isolated here, as messageValues does not have it among its left-to-right values.
  // It must come after the spread to replace a value of the same name.
  const values: MessageValues = {
    ...told.values,
    document_link: link && language === 'ar' ? isolate(link) : link,
  };
  return renderTemplate(template.body, values);
}

async function readTold(
  read: Reader,
  shop: MessageShop,
  { caseId, alsoAbout = [], event, now }: Wanted,
  asked?: Language,
) {
  // Ids that are not live rows of this shop are left out without an error, and a repeated id gives
  // one row. The other repairs follow the order of the query, not that of alsoAbout.
  const repairs = await read.all(
    sql`SELECT * FROM ${cases} WHERE id IN ${[caseId, ...alsoAbout]} AND ${liveRowsOf(shop.tenantId)} ORDER BY ready_at, id`,
    repairShape,
  );
  const repair = repairs.find(({ id }) => id === caseId);
  if (!repair) return undefined;
  const customer = await read.first(
    sql`SELECT * FROM ${customers} WHERE id = ${repair.customerId}`,
    pick(customers, 'name', 'primaryPhone', 'smsLocale'),
  );
  // Takes the first locale that is one of the known languages: the customer's, then the shop's,
  // then French. A customer with an unknown locale is thus written to in the shop's language.
  const language = asked ?? [customer?.smsLocale, shop.locale].find(isSpoken) ?? 'fr';
  const settings = await readTenantSettings(read, shop.tenantId);
  // Comparing by identity works because repair was found in this same array.
  const others = repairs.filter((one) => one !== repair);
  const told = { event, repair, others, customerName: customer?.name ?? '', language, shop, settings, now };
  return { repair, others, customer, language, settings, values: await messageValues(read, told) };
}

function isSpoken(locale: string | undefined): locale is Language {
  return languages.some((language) => language === locale);
}
