import { describe, expect, it } from 'vitest';
import type { DocumentType } from '#core/codes/printing.ts';
import { LockSecretValue } from '#core/data/lock-secret-value.ts';
import type { DocumentSize } from '../paper-sizes.ts';
import { resolveDocumentPrintSettings } from '../print-settings.ts';
import { readDocument } from '../testing/read-document.ts';
import { availableCaseDocumentKinds } from './available-documents.ts';
import { buildDocument } from './build-document.ts';
import type { CaseDocumentsData, DocumentedPayment } from './case-documents-data.ts';
import { day, deposit, phone, repair, tablet } from './sample-case.ts';

interface Wanted {
  readonly size?: DocumentSize;
  readonly language?: 'fr' | 'ar' | 'fr_ar';
  readonly settings?: Readonly<Record<string, unknown>>;
}

function read(type: DocumentType, data: Partial<CaseDocumentsData> = {}, wanted: Wanted = {}): string {
  const { language = 'fr', settings = {} } = wanted;
  const resolved = resolveDocumentPrintSettings(settings, type, { language });
  const options = { settings: { ...resolved, size: wanted.size ?? resolved.size }, printCount: 0 };
  return readDocument(buildDocument({ ...repair, ...data }, type, options));
}

it('gives the customer a receipt for what they handed in', () => {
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

it('says the same in Arabic, with the digits that the shop wants', () => {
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
  expect(said.split('\n').filter((line) => line.split(' | ').length > 2)).toMatchInlineSnapshot(`
    [
      "# · # | Appareil · الجهاز | Panne signalée · العطل المُبلَّغ عنه | Accessoires · الملحقات | État · الحالة",
      "1 | Samsung A52 · Noir | Écran cassé | Chargeur · الشاحن, Carte SIM · شريحة SIM | Écran fissuré · شاشة متشققة — coin gauche",
      " | Tests à l'entrée · فحوصات الاستلام : Tactile · اللمس : KO · معطّل · Wi-Fi · الواي فاي : OK · سليم |  |  | ",
      "2 | iPad Air | Ne charge plus |  | ",
    ]
  `);
});

it('says on the workshop card what the bench needs, with the code that it was given', () => {
  const settings = resolveDocumentPrintSettings({}, 'workshop_card');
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
  expect(read('workshop_card')).not.toContain('1-2-5-8');
});

describe('an invoice', () => {
  it('adds up with a refused device, fees, a discount and tax, to the dinar', () => {
    const taxed = { ...phone, taxRateBp: 1900, taxAmount: 91_000 };
    const diagnosed = { ...tablet, taxRateBp: 900, taxAmount: 3925 };
    const data = {
      devices: [taxed, diagnosed],
      fees: 20_000,
      discountPercentBp: 500,
      taxEnabled: true,
      invoiceNumber: 'FAC-000009',
      billedTotal: 636_500,
      balance: 436_500,
      closedAt: day('2026-03-04'),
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
       | Remplacement de l'écran |  | 
       | IMEI/SN 356938035643809 |  | 
       | Main d'œuvre |  | 1 500 DA
       | Écran A52 × 1 |  | 4 500 DA
      2 | iPad Air | — | 500 DA
       | Frais de diagnostic |  | 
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

  it('of a reopened repair has the devices of all cycles, and is paid when nothing is owed', () => {
    const again = { ...phone, id: 'again', cycle: 2, billableAmount: 100_000, laborPrice: 0, parts: [] };
    const data = { devices: [phone, again], currentCycle: 2, billedTotal: 700_000, paidTotal: 800_000 };
    const overpaid = read('invoice', { ...data, balance: -100_000 }, { size: '80mm' });
    expect(overpaid.split('\n').filter((line) => /DA$|^\[/.test(line))).toMatchInlineSnapshot(`
      [
        "1. Samsung A52 · Noir | 6 000 DA",
        "  Main d'œuvre | 1 500 DA",
        "  Écran A52 × 1 | 4 500 DA",
        "1. Samsung A52 · Noir | 1 000 DA",
        "Total | 7 000 DA",
        "PAY-000007 · 01/03/2026 · Espèces | 2 000 DA",
        "Payé | 8 000 DA",
        "[PAYÉ]",
      ]
    `);
  });
});

it('offers prices for what is left to decide, with the tax that comes on top', () => {
  const devices = [
    { ...phone, taxRateBp: 1900 },
    { ...tablet, decision: 'pending' as const, taxRateBp: 900 },
    { ...tablet, id: 'lost', itemIndex: 3 },
  ];
  const data = { devices, taxEnabled: true, pricesIncludeTax: false };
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
    ---
    Total HT | 15 000 DA
    TVA 19 % | 1 140 DA
    TVA 9 % | 810 DA
    Total TTC | 16 950 DA
    ---
    Devis valable pour la durée indiquée, sous réserve de la découverte d'une panne supplémentaire. Les prix sont indiqués par appareil.
    ____ Bon pour accord — signature client ____ Cachet atelier"
  `);
});

it('gives a receipt for the last payment, or for the one that was asked for', () => {
  const last: DocumentedPayment = {
    ...deposit,
    id: 'last',
    number: 'PAY-000009',
    type: 'final',
    amount: 410_000,
    stampDutyAmount: 4100,
  };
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
  expect(buildDocument(data, 'payment_receipt', { ...options, paymentId: 'deposit' })).toMatchObject({
    reference: 'PAY-000007',
  });
  expect(() => buildDocument({ ...data, payments: [] }, 'payment_receipt', options)).toThrow('no payment');
});

it('labels each device, of a reopened repair with its cycle', () => {
  const data = { ...repair, currentCycle: 2, devices: [phone, { ...tablet, cycle: 2 }] };
  const output = buildDocument(data, 'item_label', {
    settings: resolveDocumentPrintSettings({}, 'item_label'),
    printCount: 1,
  });
  expect(output).toMatchObject({
    reference: 'ATL-000123',
    labels: [{ elements: expect.arrayContaining([expect.objectContaining({ data: 'ATL-000123-R1-2' })]) }],
  });
});

it('promises a warranty for the devices that have one', () => {
  const data = { devices: [phone, tablet], closedAt: day('2026-03-03') };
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
    Intervention · التدخّل | Remplacement de l'écran
    Garantie jusqu'au · الضمان إلى غاية (90 j) | 01/06/2026
    ---
    La garantie couvre la réparation effectuée et les pièces remplacées pendant la durée indiquée. Elle exclut : casse, chocs, oxydation / dommages liquides, problèmes logiciels, intervention par un tiers. Présentez ce bon et l'appareil à l'atelier.
    يشمل الضمان الإصلاح المنجز والقطع المستبدلة طوال المدة المذكورة. يستثنى: الكسر، الصدمات، الأكسدة أو الأضرار الناتجة عن السوائل، مشاكل البرمجيات، تدخّل طرف آخر. قدّم هذه الشهادة والجهاز إلى الورشة.
    ||| ATL-000123 http://shop/t/abc
    Scannez pour vérifier la garantie et suivre la réparation · امسح الرمز للتحقق من الضمان وتتبّع الإصلاح
    ____ Cachet · الختم"
  `);
});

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
    'one that was reopened and has no device yet',
    { currentCycle: 2, payments: [] },
    ['invoice', 'delivery_note'],
  ],
])('knows what can be printed of %s', (_, data, kinds) => {
  expect(availableCaseDocumentKinds({ ...repair, ...data })).toEqual(kinds);
});
