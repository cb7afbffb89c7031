/*
 * Lays out the slip for a used device that the shop bought. `printDocument` supplies the page with
 * its translator and settings, and `purchaseSlip` fills it from top to bottom: head, device,
 * price, seller, code and footer. The seller's part is either the identity, declaration,
 * signatures and notice, or a short text once the data is deleted. Nothing is loaded here, so
 * permissions and deletion must already be reflected in the data passed in. Both places that print
 * the ID number mask it first.
 */
import { deviceConditions } from '#core/codes/devices.ts';
import type { SellerIdType } from '#core/codes/used-devices.ts';
import { nameOfCode } from '#core/data/codes.ts';
import type { JsonObject } from '#core/data/json.ts';
import { type Language, type Text, text, textIn } from '#core/l10n/text.ts';
import * as words from '#core/l10n/words.ts';
import type { Currency } from '#core/money/currency.ts';
import type { Zone } from '#core/time/zone.ts';
import {
  docBlocks,
  docCode,
  docDivider,
  docFigure,
  docLogo,
  docRow,
  docSignatures,
  docText,
} from '../blocks.ts';
import { customerPhone } from '../customer-phone.ts';
import { checkWords, labelled } from '../device-words.ts';
import type { DocBlock, PrintDocument } from '../document.ts';
import { documentHead } from '../document-head.ts';
import { type DocumentPage, type PrintOptions, printDocument } from '../print-document.ts';
import { type DocumentShop, footerBlocks } from '../shared-blocks.ts';
import * as texts from '../texts.ts';
import { dataErased, declaration, idDocuments, protectionNotice } from './slip-texts.ts';

const title = text(
  "BON D'ACHAT · APPAREIL D'OCCASION",
  'PURCHASE SLIP · USED DEVICE',
  'وصل شراء · جهاز مستعمل',
);
const boughtBy = text('Acheté par', 'Bought by', 'اشتراه');
const pricePaid = text("PRIX D'ACHAT PAYÉ", 'PRICE PAID', 'ثمن الشراء المدفوع');
const seller = text('Vendeur', 'Seller', 'البائع');
const name = words.name;
const idDocument = text("Pièce d'identité", 'ID document', 'وثيقة الهوية');
const sellerSignature = text('Signature du vendeur', 'Seller signature', 'توقيع البائع');
const shopSignature = text(
  "Cachet et signature de l'atelier",
  'Workshop stamp and signature',
  'ختم وتوقيع الورشة',
);
/**
 * The keys double as the accepted values of `copy`. `satisfies` checks the texts but keeps the
 * exact keys, whereas a `Record<string, Text>` annotation would let any string through.
 */
const copies = {
  shop: text("Exemplaire de l'atelier", 'Workshop copy', 'نسخة الورشة'),
  seller: text('Exemplaire du vendeur', 'Seller copy', 'نسخة البائع'),
} as const satisfies Record<string, Text>;

type PurchaseSlipCopy = keyof typeof copies;

/** A used device that the shop bought, with its seller. */
export interface PurchaseSlipData {
  readonly shop: DocumentShop;
  readonly zone: Zone;
  readonly currency: Currency;
  readonly id: string;
  /**
   * Printed in the head and also encoded in the code near the bottom.
   */
  readonly reference: string;
  /**
   * In milliseconds since 1970, shown as date and time.
   */
  readonly purchasedAt: number;
  /**
   * Null leaves out the row that names the buyer.
   */
  readonly purchaserName: string | null;
  /** `Samsung A52 · Noir` */
  readonly label: string;
  readonly storage: string | null;
  readonly serialImei: string | null;
  /**
   * Codes such as `dent`, which `deviceLines` turns into words.
   */
  readonly condition: readonly string[];
  /** The condition is always described in this language, whatever the language of the slip. */
  readonly conditionLanguage: Language;
  readonly checks: JsonObject;
  readonly note: string | null;
  readonly purchasePrice: number;
  /**
   * Null leaves out both the name row and the declaration.
   */
  readonly sellerName: string | null;
  /** Undefined once it was deleted, at the end of the time that the shop keeps it. */
  readonly sellerData: SellerData | undefined;
  /** How long the seller's data is kept, in months. */
  readonly retention: number;
}

interface SellerData {
  readonly phone: string | undefined;
  /**
   * Null drops the whole ID row, even if there is a number. The declaration then falls back to
   * `other`.
   */
  readonly idType: SellerIdType | null;
  /**
   * The full number as stored. It has to pass through `maskIdNumber` before it is printed.
   */
  readonly idNumber: string | null;
  readonly signature: Uint8Array<ArrayBuffer> | undefined;
}

/**
 * The zone is left out because it comes with the device.
 */
interface Options extends Omit<PrintOptions, 'zone'> {
  readonly copy?: PurchaseSlipCopy | undefined;
}

/** `buildPurchaseSlipDocument(await loadPurchaseSlip(container, deviceId), { settings, printCount, copy: 'seller' })` */
export function buildPurchaseSlipDocument(
  device: PurchaseSlipData,
  { copy, ...options }: Options,
): PrintDocument {
  // `zone` follows the spread, so the shop's zone applies whatever the options contain.
  return printDocument(
    'used_device_purchase_slip',
    device.reference,
    { ...options, zone: device.zone },
    (page) => purchaseSlip(device, page, copy),
  );
}

/** Without the seller's data the slip would prove nothing. */
export function hasSellerSection({ sellerName, sellerData }: PurchaseSlipData): boolean {
  // Deleted data counts as a section, because the slip then prints a text that says so. With data
  // present but a null name the result is false.
  return sellerData === undefined || sellerName !== null;
}

function purchaseSlip(device: PurchaseSlipData, page: DocumentPage, copy?: PurchaseSlipCopy): DocBlock[] {
  const { t, settings, shows } = page;
  const { sellerData } = device;
  const price = t.money(device.purchasePrice, device.currency);
  // Parts that do not apply arrive as a falsy value and groups as nested arrays, so the order of
  // the arguments is the order on paper.
  return docBlocks(
    documentHead(page, device.shop, title, device.reference),
    copy && docText(t.join(copies[copy]), { style: 'bold', align: 'center', boxed: true }),
    docFigure(t.join(texts.date), t.dateTime(device.purchasedAt)),
    shows('received_by') && device.purchaserName && docRow(t.join(boughtBy), device.purchaserName),
    docDivider(),
    deviceLines(device, page),
    docText(t.join(pricePaid), { style: 'small', align: 'center' }),
    docText(price, { style: 'huge', align: 'center', ltr: true }),
    docDivider(),
    docText(t.join(seller), { style: 'bold' }),
    device.sellerName && docRow(t.join(name), device.sellerName, { style: 'bold' }),
    sellerData
      ? sellerBlocks(device, sellerData, page)
      : t.lines(dataErased).map((words) => docText(words, { style: 'small' })),
    docCode(device.reference, { qrSize: 26 }),
    footerBlocks(settings.footerText),
  );
}

function deviceLines(device: PurchaseSlipData, { t }: DocumentPage): DocBlock[] {
  // The condition words use the fixed language of the data, while the headings around them follow
  // the page.
  const labelOf = textIn(device.conditionLanguage);
  const condition = device.condition.map((code) => nameOfCode(labelOf, deviceConditions, code));
  const details = [
    labelled(t, texts.serial, device.serialImei),
    labelled(t, texts.condition, t.list(condition)),
    checkWords(t, device.checks),
    device.note,
  ];
  // The label and storage join to `iPhone 12 · Bleu · 128 Go`. Filtering first avoids a dangling
  // separator when the storage is null. Details without words get no line.
  return docBlocks(
    docText(t.join(texts.device), { style: 'bold' }),
    docText([device.label, device.storage].filter(Boolean).join(' · '), { style: 'title' }),
    ...details.map((words) => words && docText(words, { style: 'small' })),
  );
}

/** The seller, their declaration, and how their data is used. */
function sellerBlocks(device: PurchaseSlipData, data: SellerData, page: DocumentPage): DocBlock[] {
  const { t, settings, shows } = page;
  const number = maskIdNumber(data.idNumber);
  // The shop's own text replaces the standard notice entirely, as a single paragraph. An empty
  // text counts as none.
  const notice = settings.conditionsText ? [settings.conditionsText] : noticeOf(device, page);
  // The stored signature comes right before the signature captions. Those are printed with or
  // without it, which leaves room to sign by hand.
  return docBlocks(
    data.idType &&
      docFigure(
        t.join(idDocument),
        [t.join(idDocuments[data.idType]), number && t.inOrder(number)].filter(Boolean).join(' '),
      ),
    shows('customer_phone') &&
      data.phone &&
      docFigure(t.join(texts.phone), customerPhone(data.phone, settings)),
    device.sellerName && [docDivider(), ...paragraphs(declarationOf(device, data, page), 'small')],
    data.signature && docLogo(data.signature),
    docSignatures([t.join(sellerSignature), t.join(shopSignature)]),
    paragraphs(notice, 'tiny'),
  );
}

/** The second paragraph is the Arabic one of a slip in two languages. */
function paragraphs(words: readonly string[], style: 'small' | 'tiny'): DocBlock[] {
  // Index 0 is falsy, so the first paragraph aligns to the start and a later one to the end.
  return words.map((paragraph, index) => docText(paragraph, { style, align: index ? 'end' : 'start' }));
}

function declarationOf(device: PurchaseSlipData, data: SellerData, { t }: DocumentPage): string[] {
  // One entry for each language of the slip. The name of the document has to match the language of
  // the sentence around it.
  const documents = t.lines(idDocuments[data.idType ?? 'other']);
  return documents.map((document, line) => {
    const values = {
      name: device.sellerName ?? '',
      document,
      number: maskIdNumber(data.idNumber) ?? '—',
      price: t.money(device.purchasePrice, device.currency),
    };
    return t.lines(declaration, values)[line]!;
  });
}

function noticeOf({ shop, retention }: PurchaseSlipData, { t }: DocumentPage): string[] {
  // The first number is used. The default covers a shop without phones.
  const [phone = ''] = shop.phones;
  // Without a phone the sentence would keep empty brackets, so they are removed along with the
  // space before them. The pattern allows up to two non-word characters inside, so invisible marks
  // around the empty value do not prevent the match.
  return t
    .lines(protectionNotice, { shop: shop.name, phone, months: retention })
    .map((words) => (phone ? words : words.replace(/ \(\W?\W?\)/, '')));
}

/** The last digits, which are enough to recognise the document: `••••5678` */
export function maskIdNumber(number: string | null): string | undefined {
  // Separators go first, so that the last four signs are real ones: `1098 7654-3210` becomes
  // `109876543210`, then `••••3210`.
  const signs = (number ?? '').replace(/[\s.-]+/g, '');
  // Null, empty and separator-only numbers all end here. The ID row then shows just the type, and
  // the declaration shows a dash.
  if (!signs) return undefined;
  // Four signs or fewer would be revealed in full, so they give the dots alone: `1234` becomes
  // `••••`, while `12345` becomes `••••2345`. The number of dots is fixed and does not tell the
  // length.
  return `••••${signs.length > 4 ? signs.slice(-4) : ''}`;
}
