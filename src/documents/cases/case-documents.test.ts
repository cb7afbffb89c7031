/*
 * Builds printed documents of a repair from fixture data and compares the text a customer or a
 * technician would read. Most tests overlay a few fields on a base repair, let `buildDocument`
 * write the document, flatten it with `readDocument`, and compare the result with an inline
 * snapshot or a fragment. `delivered` and `reopened` carry the same repair further, so that papers
 * of a first visit can be set beside those of a return. Amounts in the data are hundredths of a
 * dinar: a deposit of 200_000 reads as `2 000 DA`. The last test checks the print menu, which is
 * worked out without writing any document.
 */
import { describe, expect, it } from 'vitest';
import type { DocumentType } from '#core/codes/printing.ts';
import { LockSecretValue } from '#core/data/lock-secret-value.ts';
import type { DocumentSize } from '../paper-sizes.ts';
import { resolveDocumentPrintSettings } from '../print-settings.ts';
import { readDocument } from '../testing/read-document.ts';
import { day, delivered, deposit, phone, reopened, repair, stay, tablet } from '../testing/some-repair.ts';
import { availableCaseDocumentKinds } from './available-documents.ts';
import { buildDocument } from './build-document.ts';
import type {
  CaseDocumentsData,
  DocumentedCycle,
  DocumentedDevice,
  DocumentedPayment,
} from './case-documents-data.ts';
import { printCountsAfterReopening, unchangedSince } from './second-copies.ts';

/**
 * How a test wants its document printed, apart from the data of the repair.
 */
interface Wanted {
  /**
   * Replaces the size that the settings resolve to. Long snapshots often ask for `80mm`, where
   * devices become a numbered list instead of a table.
   */
  readonly size?: DocumentSize;
  readonly language?: 'fr' | 'ar' | 'fr_ar';
  /**
   * Settings of the shop by their dotted keys, such as `locale.digits`. They go through the same
   * resolving step as the defaults.
   */
  readonly settings?: Readonly<Record<string, unknown>>;
}

/** The text of a document without the shop's details at the top. */
function bodyOf(said: string): string {
  // The shop's details end at the first separator, so only the first piece is dropped. The later
  // separators are put back, because some tests split the body again to pick out one section.
  return said.split('\n---\n').slice(1).join('\n---\n');
}

/**
 * Writes a document as a first print and returns its text. The data is laid over `repair` one
 * level deep: passing `devices` or `payments` replaces the whole list, and totals such as
 * `billedTotal` and `balance` are not worked out again. A test that changes prices or payments has
 * to keep them consistent itself.
 */
function read(type: DocumentType, data: Partial<CaseDocumentsData> = {}, wanted: Wanted = {}): string {
  const { language = 'fr', settings = {} } = wanted;
  const resolved = resolveDocumentPrintSettings(settings, type, { language });
  // The size is set after resolving, as the options of `buildDocument` suggest. A count of 0 keeps
  // the mark for a second copy out of the text; a count of 1 would put `[DUPLICATA]` at the top,
  // as on the workshop card below.
  const options = { settings: { ...resolved, size: wanted.size ?? resolved.size }, printCount: 0 };
  return readDocument(buildDocument({ ...repair, ...data }, type, options));
}

it('gives the customer a receipt for what they handed in', () => {
  // The rest of the estimate is 650_000 − 200_000 = 450_000, printed as `4 500 DA`. The customer's
  // phone number is printed in full here, whereas the workshop card masks its middle.
  expect(read('intake_receipt')).toMatchInlineSnapshot(`
    "Atelier Benali
    Alger-Centre
    0550 12 34 56
    RC : 16/00-0123456
    ---
    BON DE DÉPÔT
    ATL-000123
    Date | 01/03/2026 10:30
    Reçu par | Nadia
    Client | أمين بن علي
    Téléphone | 0555 12 34 56
    ---
    1. Samsung A52 · Noir
    Écran cassé
    Accessoires : Chargeur, Carte SIM
    État : Écran fissuré — coin gauche
    Tests à l'entrée : Tactile : KO · Wi-Fi : OK
    ---
    Prix estimé | 6 500 DA
    Acompte versé | 2 000 DA
    Reste estimé | 4 500 DA
    Date promise | 04/03/2026
    ||| ATL-000123 http://shop/t/abc
    Présentez ce reçu pour récupérer votre appareil · Suivez votre réparation en scannant le QR
    Suivi disponible après synchronisation
    ---
    Les appareils non récupérés après 90 jours ne sont plus sous la responsabilité de l'atelier. L'atelier n'est pas responsable de la perte de données. Une garantie peut s'appliquer à la réparation selon les conditions remises à la livraison.
    ____ Signature client ____ Signature atelier"
  `);
});

it('asks for a deposit again that the customer got back', () => {
  // A refund is a payment with a negative amount, so adding it up is enough: 200_000 − 150_000
  // leaves a deposit of 50_000, and 600_000 of the estimate is open again.
  const refund = { ...deposit, id: 'refund', type: 'refund', amount: -150_000 } as const;
  const said = read('intake_receipt', { payments: [deposit, refund] });
  expect(said).toContain('Acompte versé | 500 DA\nReste estimé | 6 000 DA');
});

it('says the same in Arabic, with the digits that the shop wants', () => {
  // Hiding the deposit must also take away the rest of the estimate, which would make no sense
  // without it. The chosen digits apply to dates and prices, while phone numbers, references and
  // the shop's terms keep theirs.
  const settings = { 'locale.digits': 'arabic_indic', 'documents.receipt.fields': { deposit: false } };
  expect(read('intake_receipt', {}, { language: 'ar', settings })).toMatchInlineSnapshot(`
    "Atelier Benali
    Alger-Centre
    0550 12 34 56
    RC : 16/00-0123456
    ---
    وصل إيداع
    ATL-000123
    التاريخ | ٠١/٠٣/٢٠٢٦ ١٠:٣٠
    استلمه | Nadia
    الزبون | أمين بن علي
    الهاتف | 0555 12 34 56
    ---
    1. Samsung A52 · Noir
    Écran cassé
    الملحقات : الشاحن، شريحة SIM
    الحالة : شاشة متشققة — coin gauche
    فحوصات الاستلام : اللمس : معطّل · الواي فاي : سليم
    ---
    السعر التقديري | ٦ ٥٠٠ د.ج
    التاريخ الموعود | ٠٤/٠٣/٢٠٢٦
    ||| ATL-000123 http://shop/t/abc
    قدّم هذا الوصل لاسترجاع جهازك · تتبّع إصلاحك بمسح رمز QR
    التتبّع متاح بعد المزامنة
    ---
    الأجهزة التي لا تُسترجع بعد 90 يومًا تخرج عن مسؤولية الورشة. الورشة غير مسؤولة عن فقدان البيانات. قد ينطبق ضمان على الإصلاح وفق الشروط المسلّمة عند التسليم.
    ____ توقيع الزبون ____ توقيع الورشة"
  `);
});

it('puts the devices of a sheet into a table, in both languages', () => {
  const devices = [phone, { ...tablet, cycle: 1 }];
  const said = read('intake_receipt', { devices }, { language: 'fr_ar', size: 'a4' });
  // Keeps the rows of the table: a first cell with `#`, with a digit, or with nothing. The empty
  // case matters, because the tests at the intake stand in a row of their own below their device.
  expect(said.split('\n').filter((line) => /^[#\d]? \| /.test(line))).toMatchInlineSnapshot(`
    [
      "# | Appareil · الجهاز | Panne signalée · العطل المُبلَّغ عنه | Accessoires · الملحقات | État · الحالة",
      "1 | Samsung A52 · Noir | Écran cassé | Chargeur · الشاحن, Carte SIM · شريحة SIM | Écran fissuré · شاشة متشققة — coin gauche",
      " | Tests à l'entrée · فحوصات الاستلام : Tactile · اللمس : KO · معطّل · Wi-Fi · الواي فاي : OK · سليم",
      "2 | iPad Air | Ne charge plus |  | ",
    ]
  `);
});

it('says on the workshop card what the bench needs, with the code that it was given', () => {
  const settings = resolveDocumentPrintSettings({}, 'workshop_card');
  // The codes are handed over apart from the repair, by the id of the device. `LockSecretValue`
  // wraps the value, and the card is the place where it becomes readable: once as a drawn pattern
  // and once as digits.
  const secrets = new Map([['phone', { type: 'pattern', value: new LockSecretValue('1-2-5-8') } as const]]);
  const card = buildDocument(repair, 'workshop_card', { settings, secrets, printCount: 1 });
  expect(readDocument(card)).toMatchInlineSnapshot(`
    "[DUPLICATA]
    Atelier Benali
    Alger-Centre
    0550 12 34 56
    RC : 16/00-0123456
    ---
    FICHE ATELIER
    ATL-000123
    [URGENT]
    Reçu le | 01/03/2026 10:30
    Reçu par | Nadia
    Technicien | Karim
    Date promise | 04/03/2026
    Client | أمين بن علي
    Téléphone | 0555 •• •• 56
    ---
    1. Samsung A52 · Noir
    IMEI / N° de série : 356938035643809
    Panne signalée : Écran cassé
    Réparation prévue : Remplacement de l'écran
    Accessoires : Chargeur, Carte SIM
    État : Écran fissuré — coin gauche
    Tests à l'entrée : Tactile : KO · Wi-Fi : OK
    Tests à la remise : Tactile : OK
    pattern 1-2-5-8
    Schéma de déverrouillage | 1-2-5-8
    ||| ATL-000123"
  `);
  // `read` passes no secrets, so `buildDocument` falls back to an empty map. A card printed
  // without them must not show the code from anywhere else.
  expect(read('workshop_card')).not.toContain('1-2-5-8');
});

describe('an invoice', () => {
  // The sum is 600_000 + 50_000 + 20_000 of fees = 670_000. The discount of 500 basis points takes
  // 33_500, which leaves 636_500. The prices include the tax, so 91_000 and 3_925 are taken out of
  // that total: 541_575 before tax. Rounded to dinars, 5 416 + 910 + 39 still gives 6 365.
  it('adds up with a refused device, fees, a discount and tax, to the dinar', () => {
    const taxed = { ...phone, taxRateBp: 1900, taxAmount: 91_000 };
    const diagnosed = { ...tablet, taxRateBp: 900, taxAmount: 3925 };
    // These totals are given, not computed: 636_500 is the bill after the discount, and 436_500 is
    // what remains after the deposit of 200_000. They must be changed together with the prices
    // above.
    const data = {
      devices: [taxed, diagnosed],
      invoiceNumber: 'FAC-000009',
      billedTotal: 636_500,
      balance: 436_500,
      cycles: [
        {
          ...stay,
          closedAt: day('2026-03-04'),
          terms: { ...stay.terms, taxEnabled: true },
          besides: { fees: 20_000, discountAmount: 0, discountPercentBp: 500 },
        },
      ],
    };
    expect(read('invoice', data)).toMatchInlineSnapshot(`
      "Atelier Benali
      Alger-Centre
      0550 12 34 56
      RC : 16/00-0123456
      ---
      FACTURE
      FAC-000009
      Livré le | 04/03/2026 10:30
      Client | أمين بن علي
      Téléphone | 0555 12 34 56
      Réparation | ATL-000123
      Déposé le | 01/03/2026
      ---
      # | Désignation | Garantie | Montant
      1 | Samsung A52 · Noir | 01/06/2026 | 6 000 DA
       | Remplacement de l'écran
       | IMEI/SN 356938035643809
       | Main d'œuvre |  | 1 500 DA
       | Écran A52 × 1 |  | 4 500 DA
      2 | iPad Air | — | 500 DA
       | Frais de diagnostic
      ---
      Frais divers | 200 DA
      Remise | −335 DA
      Total HT | 5 416 DA
      TVA 19 % | 910 DA
      TVA 9 % | 39 DA
      Total TTC | 6 365 DA
      PAY-000007 · 01/03/2026 · Espèces | 2 000 DA
      Payé | 2 000 DA
      Reste à payer | 4 365 DA
      ____ Signature client ____ Cachet atelier"
    `);
  });

  // The bill of the whole repair is 700_000, of which 600_000 belong to the first visit. The
  // invoice of the return may show only the other 100_000, or the customer would be billed twice
  // for the first one.
  it('of a return says what that has added, with a number of its own, and the first one stays what it was', () => {
    const [first, second] = reopened.cycles as [DocumentedCycle, DocumentedCycle];
    // Without labour or parts, the device has a price but nothing to break it down into, so the
    // invoice shows a single amount for it.
    const again = { ...phone, id: 'again', cycle: 2, billableAmount: 100_000, laborPrice: 0, parts: [] };
    const data = {
      ...reopened,
      cycles: [first, { ...second, closedAt: day('2026-04-12') }],
      devices: [phone, again],
      billedTotal: 700_000,
      balance: 100_000,
    };
    expect(bodyOf(read('invoice', data, { size: '80mm' }))).toMatchInlineSnapshot(`
      "FACTURE
      FAC-000009-R1
      Livré le | 12/04/2026 10:30
      Client | أمين بن علي
      Téléphone | 0555 12 34 56
      Réparation | ATL-000123-R1
      ---
      1. Samsung A52 · Noir | 1 000 DA
      Remplacement de l'écran
      Garantie jusqu'au 01/06/2026
      ---
      Total | 1 000 DA
      Reste à payer | 1 000 DA
      ____ Signature client ____ Cachet atelier"
    `);
    // `read` has no option for the cycle, so the former invoice is built directly. Without
    // `cycle`, `buildDocument` takes the last visit that cost something, which is now the return.
    const settings = resolveDocumentPrintSettings({}, 'invoice');
    const former = buildDocument({ ...repair, ...data }, 'invoice', { settings, printCount: 0, cycle: 1 });
    // Compares the whole text with the invoice from before the return. A new visit must not alter
    // the number, date, amounts or payments of a document that the customer may already hold.
    expect(readDocument(former)).toBe(read('invoice', delivered));
    // The delivery note goes by the reference of the repair instead of an invoice number, and adds
    // the tests at the hand-over. The amounts are the same as on the invoice.
    expect(bodyOf(read('delivery_note', data, { size: '80mm' }))).toMatchInlineSnapshot(`
      "BON DE LIVRAISON
      ATL-000123-R1
      Livré le | 12/04/2026 10:30
      Client | أمين بن علي
      Téléphone | 0555 12 34 56
      Réparation | ATL-000123-R1
      ---
      1. Samsung A52 · Noir | 1 000 DA
      Remplacement de l'écran
      Tests à la remise : Tactile : OK
      Garantie jusqu'au 01/06/2026
      ---
      Total | 1 000 DA
      Reste à payer | 1 000 DA
      ____ Signature client ____ Cachet atelier"
    `);
  });

  // Labour of 150_000 and parts of 450_000 and 120_000 make 720_000. The unchanged price of
  // 600_000 does not match, so the work is listed without amounts. A price of 720_000 matches, and
  // so does 700_000 with a discount of 20_000, which then gets its own line.
  it.each([
    ['a price that is no sum', {}, "Main d'œuvre\nÉcran A52 × 1\nBatterie × 1\nGarantie"],
    ['a sum', { billableAmount: 720_000 }, 'Écran A52 × 1 | 4 500 DA\n  Batterie × 1 | 1 200 DA\nGarantie'],
    [
      'a sum with a discount',
      { billableAmount: 700_000, discountAmount: 20_000 },
      'Batterie × 1 | 1 200 DA\n  Remise | −200 DA\nGarantie',
    ],
  ])('lists what was done for %s so that it adds up, without what was only planned', (_, change, said) => {
    const battery = { name: 'Batterie', qty: 1, amount: 120_000, isUsed: true };
    // Planned but not built in. It must neither be listed nor count towards the sum: with its
    // 90_000, the second and third case would no longer add up.
    const planned = { name: 'Nappe', qty: 1, amount: 90_000, isUsed: false };
    const device = { ...phone, parts: [...phone.parts, battery, planned], ...change };
    expect(read('invoice', { devices: [device] }, { size: '80mm' })).toContain(said);
  });

  it('tells what is still owed from the time before', () => {
    const again = { ...phone, id: 'again', cycle: 2, billableAmount: 100_000, laborPrice: 0, parts: [] };
    // The first visit cost 600_000 and only 200_000 were paid, so 400_000 are still owed for it.
    // With the 100_000 of the return, the customer owes 500_000.
    const unpaid = { ...reopened, devices: [phone, again], payments: [deposit], billedTotal: 700_000 };
    const note = read('delivery_note', { ...unpaid, paidTotal: 200_000, balance: 500_000 }, { size: '80mm' });
    // The old debt stands on a line of its own under the reference of the first visit. Otherwise
    // the last line would not follow from a total of 1 000 DA.
    expect(note).toContain('Total | 1 000 DA\nRéparation ATL-000123 | 4 000 DA\nReste à payer | 5 000 DA');
  });

  it('is paid only with money that somebody paid', () => {
    // A written-off debt is stored among the payments and brings the balance to zero, but no money
    // came in. It therefore stays out of `Payé` and is named separately: 2 000 paid and 4 000
    // given up make the 6 000 of the bill.
    const loss = { ...delivered.payments[1]!, type: 'write_off', method: null } as const;
    const data = { ...delivered, payments: [deposit, loss] };
    expect(bodyOf(read('invoice', data, { size: '80mm' })).split('\n---\n')[2]).toMatchInlineSnapshot(`
      "Total | 6 000 DA
      PAY-000007 · 01/03/2026 · Espèces | 2 000 DA
      Payé | 2 000 DA
      Abandon de créance | 4 000 DA
      Reste à payer | 0 DA
      ____ Signature client ____ Cachet atelier"
    `);
    // With nothing but a write-off, `receiptedPayments` is empty and the menu offers no receipt.
    expect(availableCaseDocumentKinds({ ...data, payments: [loss] })).not.toContain('payment_receipt');
    // The write-off comes last in the list, yet the receipt is for the deposit before it: the
    // default is the last payment that gets a receipt, not the last entry.
    expect(read('payment_receipt', data)).toContain('PAY-000007');
  });
});

describe('once a repair has come back', () => {
  it('its papers speak of this time', () => {
    // The reference ends in `-R1`, and the date and the name are those of the reopening. The
    // estimate and the deposit of the first visit are missing on purpose: they have been settled
    // and say nothing about the new problem.
    expect(bodyOf(read('intake_receipt', reopened))).toMatchInlineSnapshot(`
      "BON DE DÉPÔT
      ATL-000123-R1
      Date | 10/04/2026 10:30
      Reçu par | Karim
      Client | أمين بن علي
      Téléphone | 0555 12 34 56
      ---
      1. Samsung A52 · Noir
      Écran noir
      Accessoires : Chargeur, Carte SIM
      État : Écran fissuré — coin gauche
      ---
      ||| ATL-000123-R1 http://shop/t/abc
      Présentez ce reçu pour récupérer votre appareil · Suivez votre réparation en scannant le QR
      ---
      Les appareils non récupérés après 90 jours ne sont plus sous la responsabilité de l'atelier. L'atelier n'est pas responsable de la perte de données. Une garantie peut s'appliquer à la réparation selon les conditions remises à la livraison.
      ____ Signature client ____ Signature atelier"
    `);
    const price = { amount: 50_000, laborPrice: 50_000 };
    // Every device gets an offer, since a quote needs a price for each device it covers. The
    // number joins the reference of the present cycle with the version of the quote, so a return
    // starts from its own reference.
    const devices = reopened.devices.map((device) => ({ ...device, offer: price }));
    expect(read('quote', { ...reopened, devices })).toContain('\nATL-000123-R1-v1\n');
  });

  // The first visit left 400_000 unpaid after its deposit. Of the 450_000 paid at the return, that
  // much goes to the old debt, and 50_000 remain as the deposit for the new visit.
  it.each([
    ['as it was paid', 0],
    ['after the hand-over, which left a part of it as credit', 20_000],
  ])('its deposit is what is left after the old debt: %s', (_, credited) => {
    const at = day('2026-04-10');
    // Released a moment after the payment. What became credit later must not shrink the deposit on
    // the receipt, which tells what the customer had paid when they handed the device in.
    const givenBack = [{ at: at + 1, amount: credited }];
    const both = { ...deposit, id: 'both', amount: 450_000, receivedAt: at, credited, givenBack };
    const payments = [deposit, both];
    expect(read('intake_receipt', { ...reopened, payments })).toContain('Acompte versé | 500 DA');
  });

  it('its invoice stays what it was', () => {
    const before = read('invoice', delivered);
    expect(before).toContain('Livré le | 04/03/2026 10:30');
    // The second cycle has not cost anything yet, so the last billed visit is still the first one,
    // and its hand-over date stays on the invoice.
    expect(read('invoice', reopened)).toBe(before);
  });

  it('says nothing of work that was refused: the warranty that runs on is for what was done before', () => {
    // A refused device can still carry the end of a warranty, here that of the earlier repair. Its
    // proposed repair was never done, so the date alone must not bring it onto a warranty card.
    const refused = {
      ...reopened.devices[1]!,
      decision: 'refused',
      proposedRepair: 'Nouvelle carte mère',
      warrantyUntil: phone.warrantyUntil,
    } as const;
    const data = { ...reopened, devices: [phone, refused] };
    // Compared with the card from before the return: the refused work must add nothing, and the
    // work that was done must not disappear.
    expect(read('warranty_card', data)).toBe(read('warranty_card', delivered));
    expect(read('workshop_card', data)).not.toContain('carte mère');
  });

  it('its first paper of a kind is no second copy', () => {
    // The moment since when a document has said the same. Prints from before that moment are of
    // another document, so they do not make the next one a duplicate.
    const since = (type: DocumentType) => unchangedSince(reopened, type);
    expect(since('intake_receipt')).toBe(day('2026-04-10'));
    expect(since('invoice')).toBe(day('2026-03-04'));
    // The receipt and the labels will show the reference of the new cycle, so their counts start
    // again. The invoice is still the one of the first visit, and its count stays.
    expect(printCountsAfterReopening('{"receipt":2,"labels":1,"invoice":1}')).toBe('{"invoice":1}');
  });
});

it('offers prices for what is left to decide, beside the diagnosis of the rest, with the tax that comes on top', () => {
  // The first device has an accepted price, the second waits for an answer, and the third is
  // quoted with nothing but its diagnosis fee of 50_000. The two devices at 9 % must share one
  // line of tax.
  const devices = [
    { ...phone, taxRateBp: 1900 },
    { ...tablet, decision: 'pending' as const, taxRateBp: 900 },
    { ...tablet, id: 'lost', itemIndex: 3, taxRateBp: 900 },
  ];
  // Here the tax is added to the prices instead of being contained in them: 19 % of 600_000 is
  // 114_000, and 9 % of 950_000 is 85_500. With the 1_550_000 before tax, that makes 1_749_500.
  const terms = { ...stay.terms, taxEnabled: true, pricesIncludeTax: false };
  const data = { devices, cycles: [{ ...stay, terms }] };
  expect(read('quote', data, { size: '80mm' })).toMatchInlineSnapshot(`
    "Atelier Benali
    Alger-Centre
    0550 12 34 56
    RC : 16/00-0123456
    ---
    DEVIS
    ATL-000123-v2
    Date | 03/03/2026 10:30
    Valable jusqu'au | 10/03/2026
    Client | أمين بن علي
    Téléphone | 0555 12 34 56
    Réparation | ATL-000123
    ---
    1. Samsung A52 · Noir | 6 000 DA
    Remplacement de l'écran
      Main d'œuvre | 1 500 DA
      Écran A52 × 1 | 4 500 DA
    2. iPad Air | 9 000 DA
    Connecteur de charge
      Main d'œuvre | 9 000 DA
    3. iPad Air | 500 DA
    Frais de diagnostic
    ---
    Total HT | 15 500 DA
    TVA 19 % | 1 140 DA
    TVA 9 % | 855 DA
    Total TTC | 17 495 DA
    ---
    Devis valable pour la durée indiquée, sous réserve de la découverte d'une panne supplémentaire. Les prix sont indiqués par appareil.
    ____ Bon pour accord — signature client ____ Cachet atelier"
  `);
});

it('gives a receipt for the last payment, or for the one that was asked for', () => {
  // The stamp duty is collected on top of the payment and does not pay for the repair: the
  // customer hands over 414_100, but only 410_000 count towards the total paid.
  const last: DocumentedPayment = {
    ...deposit,
    id: 'last',
    number: 'PAY-000009',
    type: 'final',
    amount: 410_000,
    stampDutyAmount: 4100,
  };
  // With the deposit, 610_000 were paid for a repair of 600_000. The negative balance is printed
  // as a dash, not as an amount due.
  const data = { ...repair, payments: [deposit, last], paidTotal: 610_000, balance: -10_000 };
  expect(read('payment_receipt', data, { language: 'ar' })).toMatchInlineSnapshot(`
    "Atelier Benali
    Alger-Centre
    0550 12 34 56
    RC : 16/00-0123456
    ---
    وصل دفع
    PAY-000009 | 01/03/2026 10:30
    الزبون | أمين بن علي
    الإصلاح | ATL-000123 · Samsung A52 · Noir
    المبلغ المستلم
    4 100 د.ج
    نقدًا · تسوية الرصيد
    حق الطابع | 41 د.ج
    إجمالي المحصّل | 4 141 د.ج
    سعر الإصلاح | 6 000 د.ج
    إجمالي المدفوع | 6 100 د.ج
    المبلغ المستحق | —
    ---
    حصّله | نادية
    ||| PAY-000009
    شكرًا على ثقتكم"
  `);
  const options = { settings: resolveDocumentPrintSettings({}, 'payment_receipt'), printCount: 0 };
  // `paymentId` wins over the default, which would be the payment after it. The reference of the
  // output is the number of the payment, not that of the repair.
  expect(buildDocument(data, 'payment_receipt', { ...options, paymentId: 'deposit' })).toMatchObject({
    reference: 'PAY-000007',
  });
  // Having no payment is an error rather than an empty receipt. The print menu avoids it by
  // leaving the kind out.
  expect(() => buildDocument({ ...data, payments: [] }, 'payment_receipt', options)).toThrow('no payment');
  // Several devices are counted instead of named.
  expect(read('payment_receipt', { devices: [phone, tablet] })).toContain('ATL-000123 · 2 appareils\n');
});

it('says what a deposit leaves of the estimate, until a price is agreed', () => {
  // While the decision is pending, nothing has been billed, and the balance is simply the deposit
  // with a minus. The receipt must therefore measure the deposit against the estimate, not against
  // a price of 0.
  const devices = [{ ...phone, decision: 'pending', billableAmount: 0 } as const];
  const paid = { devices, billedTotal: 0, balance: -200_000 };
  expect(bodyOf(read('payment_receipt', paid)).split('\n---\n')[0]).toMatchInlineSnapshot(`
    "REÇU DE PAIEMENT
    PAY-000007 | 01/03/2026 10:30
    Client | أمين بن علي
    Réparation | ATL-000123 · Samsung A52 · Noir
    MONTANT REÇU
    2 000 DA
    Espèces · Acompte
    Prix estimé | 6 500 DA
    Acompte versé | 2 000 DA
    Reste estimé | 4 500 DA"
  `);
});

// An open offer is shown as an estimate, an accepted one as a price, and a refused one as a price
// of 0 with nothing due. The `.*` in each pattern skips the one line between the two amounts.
it.each<[string, Partial<DocumentedDevice>, RegExp]>([
  ['only offered', { decision: 'pending' }, /\nPrix estimé \| 6 500 DA\n.*\nReste estimé \| 4 500 DA/],
  ['accepted', {}, /\nPrix de la réparation \| 7 000 DA\n.*\nReste à payer \| 5 000 DA/],
  ['refused', { decision: 'refused' }, /\nPrix de la réparation \| 0 DA\n.*\nReste à payer \| —/],
])(
  'says what a deposit leaves of a price that is %s, beside a device that cannot be repaired',
  (_, answer, said) => {
    // Costs nothing and will not be repaired. It must not keep the receipt from treating the price
    // of the other device as agreed.
    const lost = { ...tablet, decision: 'not_repairable', billableAmount: 0 } as const;
    // The row for the accepted price changes nothing, so it is the one without a decision here,
    // and the only one with a bill.
    const billedTotal = answer.decision ? 0 : 700_000;
    const devices = [{ ...phone, billableAmount: billedTotal, ...answer }, lost];
    expect(read('payment_receipt', { devices, billedTotal })).toMatch(said);
  },
);

it('says what a deposit leaves of the price that was offered by then, also once the repair has come back', () => {
  const { receivedAt } = deposit;
  // The newest offer comes first, as `offers` requires. One was made just before the deposit and
  // one just after it, so the receipt must take the older one: 700_000 − 200_000 leaves 500_000.
  const offers = [
    { at: receivedAt + 1, amount: 900_000 },
    { at: receivedAt - 1, amount: 700_000 },
  ];
  const offered = { ...phone, offers, decision: 'pending', billableAmount: 0 } as const;
  const receipt = read('payment_receipt', { devices: [offered], billedTotal: 0 });
  expect(receipt).toContain('Prix estimé | 7 000 DA\nAcompte versé | 2 000 DA\nReste estimé | 5 000 DA');
  // Accepted only after the deposit was paid. At the time of the payment the price was still an
  // offer, so a later print must give the same receipt, even after the bill and a second visit.
  const accepted = { ...phone, offers, decisionAt: receivedAt + 2 };
  const back = { ...reopened, devices: [accepted, reopened.devices[1]!], payments: [deposit] };
  expect(read('payment_receipt', back)).toBe(receipt);
});

it('names on the receipt for an earlier visit no estimate for the present one', () => {
  const [first, again] = reopened.devices;
  // The price was accepted after the deposit, so the receipt cannot show it as agreed. The
  // estimate of 300_000 belongs to the return, and falling back to it would set the old deposit
  // against the wrong visit.
  const devices = [{ ...first!, decisionAt: deposit.receivedAt + 1 }, again!];
  const said = read('payment_receipt', {
    ...reopened,
    devices,
    payments: [deposit],
    estimatedPrice: 300_000,
  });
  expect(said).toContain('Acompte versé | 2 000 DA');
  expect(said).not.toContain('3 000 DA');
});

it('tells where the money went that a repair did not need', () => {
  const [, last] = delivered.payments as [DocumentedPayment, DocumentedPayment];
  // Of the 500_000 received, 100_000 became credit, so 400_000 went to the repair. With the
  // deposit, that pays exactly the 600_000 it cost. The receipt shows the full amount received and
  // names the credit separately.
  const tooMuch = { ...last, amount: 500_000, credited: 100_000 };
  const refund = { ...last, id: 'refund', number: 'PAY-000012', type: 'refund', amount: -50_000 } as const;
  const paid = { ...delivered, payments: [deposit, tooMuch] };
  expect(bodyOf(read('payment_receipt', paid)).split('\n---\n')[0]).toMatchInlineSnapshot(`
    "REÇU DE PAIEMENT
    PAY-000008 | 04/03/2026 10:30
    Client | أمين بن علي
    Réparation | ATL-000123 · Samsung A52 · Noir
    MONTANT REÇU
    5 000 DA
    Espèces · Solde
    Prix de la réparation | 6 000 DA
    Total payé | 6 000 DA
    Gardé en avoir client | 1 000 DA
    Reste à payer | —"
  `);
  // The invoice lists what was received in full and then subtracts: 200_000 + 500_000 − 50_000
  // refunded − 100_000 kept as credit = 550_000. That leaves 50_000 of the 600_000 to pay.
  const data = { ...paid, payments: [deposit, tooMuch, refund], paidTotal: 550_000, balance: 50_000 };
  expect(bodyOf(read('invoice', data, { size: '80mm' })).split('\n---\n')[2]).toMatchInlineSnapshot(`
    "Total | 6 000 DA
    PAY-000007 · 01/03/2026 · Espèces | 2 000 DA
    PAY-000008 · 04/03/2026 · Espèces | 5 000 DA
    Remboursement | −500 DA
    Gardé en avoir client | −1 000 DA
    Payé | 5 500 DA
    Reste à payer | 500 DA
    ____ Signature client ____ Cachet atelier"
  `);
});

describe('a receipt speaks of the visit that its money was for', () => {
  const [first, second] = reopened.cycles as [DocumentedCycle, DocumentedCycle];
  const closed = { ...second, closedAt: day('2026-04-12') };
  // Accepted on 11 April, between the reopening and the hand-over. The date decides whether a
  // payment was made before or after the price was known.
  const again = { ...phone, id: 'again', cycle: 2, billableAmount: 100_000, decisionAt: day('2026-04-11') };
  const back = { ...reopened, cycles: [first, closed], devices: [phone, again], billedTotal: 700_000 };
  const [, last] = delivered.payments as [DocumentedPayment, DocumentedPayment];
  const later = {
    ...last,
    id: 'later',
    number: 'PAY-000020',
    amount: 100_000,
    receivedAt: day('2026-04-12'),
  };
  // Paid on the day of the reopening, a day before the price was accepted. Its receipt can name
  // the deposit but no price.
  const ahead = { ...later, type: 'deposit', receivedAt: day('2026-04-10') } as const;
  const tooMuch = { ...last, amount: 500_000, credited: 100_000 };
  // This repair got 100_000 out of a payment of 900_000. The receipt shows the whole sum that the
  // customer paid, then the share of this repair.
  const shared = { ...later, wholeAmount: 900_000 };

  // Money settles the oldest debt first. In the third case, 400_000 of the payment go to the first
  // visit and 50_000 to the return, so the receipt covers both. In the fourth, the earlier payment
  // left 400_000 after its credit, and the next 100_000 still belong to the first visit: its
  // reference has no `-R1`, and 500_000 are paid.
  it.each<[string, readonly DocumentedPayment[], RegExp]>([
    [
      'a return that is paid',
      [...delivered.payments, later],
      /-R1 · .*\n1 000 DA\n.*\nPrix de la réparation \| 1 000 DA\nTotal payé \| 1 000 DA\nReste à payer \| —/s,
    ],
    [
      'a return that was paid ahead, before anybody knew its price',
      [...delivered.payments, ahead],
      /-R1 · .*\nAcompte versé \| 1 000 DA\n---/s,
    ],
    [
      'a return, and what was owed from before',
      [deposit, { ...later, amount: 450_000 }],
      /-R1 · .*\nPrix de la réparation \| 7 000 DA\nTotal payé \| 6 500 DA\nReste à payer \| 500 DA/s,
    ],
    [
      'the first time, of which another payment left a credit',
      [tooMuch, { ...later, id: 'rest' }],
      /ATL-000123 · .*\nTotal payé \| 5 000 DA\nReste à payer/s,
    ],
    [
      'one repair of several that were paid together',
      [...delivered.payments, shared],
      /\n9 000 DA\nEspèces · Solde\nRéparation ATL-000123-R1 \| 1 000 DA\nPrix de la réparation \| 1 000 DA/,
    ],
  ])('%s', (_, payments, said) => {
    expect(read('payment_receipt', { ...back, payments })).toMatch(said);
  });
});

it('says what a customer got back', () => {
  // The negative amount turns the receipt into one for a refund. The sum is printed without its
  // sign, and the total paid falls from 600_000 to 550_000.
  const refund = { ...deposit, number: 'PAY-000012', type: 'refund', amount: -50_000 } as const;
  const data = {
    ...delivered,
    payments: [...delivered.payments, refund],
    paidTotal: 550_000,
    balance: 50_000,
  };
  expect(bodyOf(read('payment_receipt', data))).toMatchInlineSnapshot(`
    "REÇU DE REMBOURSEMENT
    PAY-000012 | 01/03/2026 10:30
    Client | أمين بن علي
    Réparation | ATL-000123 · Samsung A52 · Noir
    MONTANT REMBOURSÉ
    500 DA
    Espèces · Remboursement
    Prix de la réparation | 6 000 DA
    Total payé | 5 500 DA
    ---
    Remboursé par | نادية
    ||| PAY-000012
    Merci pour votre confiance"
  `);
});

it('labels each device with the number that the repair has now, and the first name of its customer', () => {
  const settings = resolveDocumentPrintSettings({}, 'item_label');
  // Labels are drawn elements rather than lines of text, so these checks look into the output of
  // `buildDocument` instead of using `read`.
  const labelsFor = (customerName: string) =>
    buildDocument({ ...reopened, customerName, customerPhone: '' }, 'item_label', {
      settings,
      printCount: 1,
    });
  // Expects exactly one label, with the given element somewhere among its others. `reopened` has a
  // device in each cycle, so a second label would mean that the one from the first visit was
  // printed too.
  const having = (element: object) => [
    { elements: expect.arrayContaining([expect.objectContaining(element)]) },
  ];
  // The code on the label is the reference of the present cycle followed by the number of the
  // device.
  expect(labelsFor('Amel Toumi')).toMatchObject({
    reference: 'ATL-000123-R1',
    labels: having({ data: 'ATL-000123-R1-1' }),
  });
  expect(labelsFor('Amel Toumi')).toMatchObject({ labels: having({ text: 'Amel' }) });
  // A first name can consist of two words in Arabic. Cutting at the first space would leave only
  // half of it.
  expect(labelsFor('عبد القادر بن يوسف')).toMatchObject({ labels: having({ text: 'عبد القادر' }) });
});

it('promises a warranty for the devices that have one', () => {
  // The second device has no warranty and must not appear on the card at all. For the first, 90
  // days from 3 March end on 1 June.
  const data = { devices: [phone, tablet], cycles: [{ ...stay, closedAt: day('2026-03-03') }] };
  expect(read('warranty_card', data, { language: 'fr_ar' })).toMatchInlineSnapshot(`
    "Atelier Benali
    Alger-Centre
    0550 12 34 56
    RC : 16/00-0123456
    ---
    BON DE GARANTIE · شهادة ضمان
    ---
    Réparation · الإصلاح | ATL-000123
    Client · الزبون | أمين بن علي
    Livré le · سُلّم في | 03/03/2026 10:30
    ---
    Samsung A52 · Noir
    IMEI / SN | 356938035643809
    Intervention · الإصلاح المنجز | Remplacement de l'écran
    Garantie jusqu'au · الضمان إلى غاية (90 j) | 01/06/2026
    ---
    La garantie couvre la réparation effectuée et les pièces remplacées pendant la durée indiquée. Elle exclut : casse, chocs, oxydation / dommages liquides, problèmes logiciels, intervention par un tiers. Présentez ce bon et l'appareil à l'atelier.
    يشمل الضمان الإصلاح المنجز والقطع المستبدلة طوال المدة المذكورة. يستثنى: الكسر، الصدمات، الأكسدة أو الأضرار الناتجة عن السوائل، مشاكل البرمجيات، تدخّل طرف آخر. قدّم هذه الشهادة والجهاز إلى الورشة.
    ||| ATL-000123 http://shop/t/abc
    Scannez pour vérifier la garantie et suivre la réparation · امسح الرمز للتحقق من الضمان وتتبّع الإصلاح
    ____ Cachet · الختم"
  `);
});

it('quotes what will be billed, with its fees and rounding', () => {
  const device = { ...phone, offer: { amount: 1_399_900, laborPrice: 1_399_900 } };
  // The total is rounded to steps of 1000, which is 10 DA: 1_399_900 + 50_000 − 100_000 =
  // 1_349_900 becomes 1_350_000, and the difference is shown as a line of 1 DA.
  const terms = { ...stay.terms, roundTotalTo: 1000 };
  // Fees and discount come from `besidesOffer`, not from the cycle, so that the quote includes
  // them before anybody has accepted it.
  const besidesOffer = { ...stay.besides, fees: 50_000, discountAmount: 100_000 };
  const data = { devices: [device], cycles: [{ ...stay, terms }], besidesOffer };
  expect(read('quote', data, { size: '80mm' })).toContain(
    'Frais divers | 500 DA\nRemise | −1 000 DA\nArrondi | 1 DA\nTotal | 13 500 DA',
  );
});

// Invoices and payment receipts look at the whole repair, so a return still offers those of the
// first visit. The delivery note and the warranty card look only at the present devices. In the
// last case, one device without an offer is enough to block the quote, while one billed device is
// enough for the delivery note.
it.each<[string, Partial<CaseDocumentsData>, DocumentType[]]>([
  [
    'a repair in work',
    {},
    [
      ...(['intake_receipt', 'item_label', 'workshop_card', 'quote', 'invoice', 'delivery_note'] as const),
      ...(['payment_receipt', 'warranty_card'] as const),
    ],
  ],
  [
    'one whose devices go back as they came',
    { devices: [{ ...tablet, billableAmount: 0 }], payments: [] },
    ['intake_receipt', 'item_label', 'workshop_card'],
  ],
  [
    'one that came back',
    reopened,
    ['intake_receipt', 'item_label', 'workshop_card', 'invoice', 'payment_receipt'],
  ],
  [
    'one of whose devices one has no price yet',
    { devices: [phone, { ...phone, billableAmount: 0, offer: undefined }], payments: [] },
    ['intake_receipt', 'item_label', 'workshop_card', 'invoice', 'delivery_note', 'warranty_card'],
  ],
])('knows what can be printed of %s', (_, data, kinds) => {
  // `toEqual` also compares the order, which is that of the print menu.
  expect(availableCaseDocumentKinds({ ...repair, ...data })).toEqual(kinds);
});
