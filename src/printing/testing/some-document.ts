/*
 * Builds sample data for labels and documents, with long names, mixed scripts and fixed values.
 * `someDocument` puts a letterhead, a table of devices, totals, codes, conditions and signatures
 * together through the same block functions and `printDocument` call that its imports offer to
 * other code. The constants above it supply the words, and its options choose the language, the
 * paper and the amount of content. Nothing depends on the clock or on chance here, so the same
 * options ask for the same content.
 */
import type { Language } from '#core/l10n/text.ts';
import { text } from '#core/l10n/text.ts';
import { defaultZone } from '#core/time/zone.ts';
import {
  docCode,
  docDivider,
  docPatternGrid,
  docRow,
  docSignatures,
  docSpacer,
  docTable,
  docText,
} from '#documents/blocks.ts';
import type { ItemLabelData } from '#documents/cases/item-label.ts';
import type { PrintDocument } from '#documents/document.ts';
import { letterhead } from '#documents/document-head.ts';
import type { DocumentSize } from '#documents/paper-sizes.ts';
import { printDocument } from '#documents/print-document.ts';
import { resolveDocumentPrintSettings } from '#documents/print-settings.ts';
import { conditionsBlocks, type DocumentShop } from '#documents/shared-blocks.ts';

// For tests and the gallery: documents with everything that is difficult to lay out.

const receivedAt = Date.UTC(2026, 2, 31, 8, 5);

/**
 * The index and the count both have two digits, and the names are long, so that the label has to
 * cope with wide text. `someDocument` also uses the tracking link, as the data of its QR code.
 */
export const someLabel: ItemLabelData = {
  reference: 'MNT-000123-R1',
  itemIndex: 10,
  labelCount: 10,
  customerFirstName: 'Abderrahmane-Mohamed',
  customerPhone: '0555123456',
  deviceLabel: 'Samsung Galaxy Z Fold5 Ultra 512 Go · noir fantôme',
  receivedAt,
  zone: defaultZone,
  shopName: 'Atelier Réparation Électronique El Djazaïr',
  shopPhone: '021 63 45 67',
  trackingLink: 'https://suivi.example/t/4Zx9Kq72mWc81LpT',
};

/** A shop with every possible detail. */
export const longHeader: DocumentShop = {
  name: 'Atelier Réparation Électronique El Djazaïr — أطلس للإلكترونيات',
  address: '12, rue Didouche Mourad, Alger-Centre, 16000 Alger',
  phones: ['0555 12 34 56', '021 63 45 67'],
  email: 'contact@atelier-reparation-electronique.example',
  logo: undefined,
  legal: [
    { label: 'RC', value: '16/00-1234567 B 20' },
    { label: 'NIF', value: '001616123456789' },
  ],
};

/**
 * The counterpart of `longHeader`: only the name is set, so a letterhead has to do without
 * address, phones, email and legal numbers.
 */
const bareShop: DocumentShop = {
  name: 'Atelier',
  address: undefined,
  phones: [],
  email: undefined,
  logo: undefined,
  legal: [],
};

/**
 * Each `text` takes French, English and Arabic, in this order. The Arabic conditions contain Latin
 * brand names in brackets, so one paragraph runs in both directions.
 */
const words = {
  title: text('Reçu de dépôt', 'Intake receipt', 'وصل الإيداع'),
  customer: text('Client', 'Customer', 'الزبون'),
  date: text('Reçu le', 'Received', 'تاريخ الاستلام'),
  device: text('Désignation', 'Description', 'البيان'),
  quantity: text('Qté', 'Qty', 'الكمية'),
  total: text('Total', 'Total', 'المجموع'),
  due: text('Reste à payer', 'Balance due', 'الباقي للدفع'),
  signatures: [text('Le client', 'The customer', 'الزبون'), text("L'atelier", 'The workshop', 'الورشة')],
  conditions: text(
    "Tout appareil non retiré dans les 90 jours est réputé abandonné. La main-d'œuvre n'est pas remboursée.",
    'Any device that is not collected within 90 days is considered abandoned. Labour is not refunded.',
    'كل جهاز لم يُسحب خلال 90 يومًا يُعتبر متروكًا. لا تُسترد أجرة اليد العاملة (Samsung وApple وغيرهما) بعد الإصلاح.',
  ),
};

/**
 * Pairs of a device and its problem. The second pair mixes Arabic with Latin letters and digits
 * within a single cell.
 */
const devices = [
  [
    'Samsung Galaxy Z Fold5 Ultra 512 Go · noir fantôme',
    "Remplacement de l'écran intérieur, main-d'œuvre comprise",
  ],
  ['آيفون 15 برو ماكس 256 جيغا · تيتانيوم طبيعي', 'تغيير الشاشة والبطارية iPhone 15 Pro Max'],
  ['ThinkPad X1 Carbon Gen 11', 'Ne démarre plus'],
] as const;

interface SampleOptions {
  language: Language;
  bilingual?: boolean;
  arabicDigits?: boolean;
  size: DocumentSize;
  /**
   * The number of devices, not of table rows. Each device takes two rows, so the default of 10
   * gives 20 below the header.
   */
  lines?: number;
  /**
   * Uses the shop that has only a name, and a print count of 0 instead of 1. The other blocks stay
   * the same.
   */
  isBare?: boolean;
}

/** A document with long names, many devices and every kind of block. */
export function someDocument({
  language,
  bilingual = false,
  arabicDigits = false,
  size,
  lines = 10,
  isBare = false,
}: SampleOptions): PrintDocument {
  // Starts from the settings that result when nothing is configured. The options then replace
  // language, digits and size, so other settings keep their usual values.
  const usual = resolveDocumentPrintSettings({}, 'intake_receipt');
  const settings = { ...usual, language, bilingual, arabicDigits, size };
  const options = { settings, zone: defaultZone, printCount: isBare ? 0 : 1 };
  return printDocument('intake_receipt', 'MNT-000123', options, (page) => {
    const { t } = page;
    // Amounts go through the page's `t`, so they follow the chosen settings. The totals are
    // constants and do not change with `lines`.
    const money = (amount: number) => t.money(amount, 'DZD');
    return [
      ...letterhead(page, isBare ? bareShop : longHeader, words.title),
      docText('MNT-000123', { style: 'huge', align: 'center', ltr: true }),
      docRow(t.join(words.customer), 'عبد الرحمن محمد الأمين بن عبد القادر — Abderrahmane Mohamed-Lamine', {
        style: 'bold',
      }),
      docRow(t.join(words.date), t.dateTime(receivedAt), { valueLtr: true }),
      docDivider(),
      docTable({
        header: ['№', t.join(words.device), t.join(words.quantity), t.join(words.total)],
        weights: [2, 10, 3, 5],
        endAligned: [2, 3],
        rows: Array.from({ length: lines }, (_, index) => {
          // The three samples repeat: with 10 lines, index 3 shows the first device again, and so
          // does index 9.
          const [device, problem] = devices[index % devices.length]!;
          // The number, quantity and price stand in the first row only. The second keeps empty
          // cells for them, so that the problem lands in the column of its device. `flat` then
          // turns the pairs into one list of rows.
          return [
            { cells: [String(index + 1), device, '1', money(1_234_500 + 100 * index)], bold: true },
            { cells: ['', problem, '', ''], small: true },
          ];
        }).flat(),
      }),
      docRow(t.join(words.total), money(12_345_000), { style: 'title', valueLtr: true }),
      docRow(t.join(words.due), money(2_345_000), { valueLtr: true, indent: 1 }),
      docDivider({ light: false }),
      docCode('MNT-000123-1', { qrData: someLabel.trackingLink }),
      docPatternGrid([1, 5, 9, 8, 7]),
      docSpacer(2),
      ...conditionsBlocks(undefined, t, words.conditions),
      docSignatures(words.signatures.map((caption) => t.join(caption))),
    ];
  });
}
