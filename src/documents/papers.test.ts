/*
 * Builds receipts, a drawer report, quotes and a purchase slip from sample data and compares their
 * text with what is expected. `options` makes the settings for a builder, `readDocument` turns the
 * blocks into lines, and `bodyOf` drops the top of the paper. In that text ` | ` separates the
 * cells of a row, `---` is a divider, `|||` comes before the text of a barcode and `____` before
 * the caption of a signature. Amounts in the data are in centimes, so 477_000 is printed as 4 770
 * DA.
 */
import { describe, expect, it } from 'vitest';
import type { DocumentType } from '#core/codes/printing.ts';
import { zReport } from './cash-register/z-report.ts';
import type { DocumentSize } from './paper-sizes.ts';
import { customerPaymentReceipt } from './payments/customer-payment-receipt.ts';
import { type DocumentLanguage, resolveDocumentPrintSettings } from './print-settings.ts';
import { buildQuoteDocument } from './quotes/quote-document.ts';
import { buildSaleReceiptDocument } from './sales/sale-receipt.ts';
import { readDocument } from './testing/read-document.ts';
import { someDrawer, somePayment, someQuote, someSale, someSlip } from './testing/some-papers.ts';
import { buildPurchaseSlipDocument, maskIdNumber } from './used-devices/purchase-slip.ts';

/**
 * Starts from the settings that result when the shop has stored none, for a first copy. The drawer
 * report takes `settings` alone, the other builders take the whole object.
 */
function options(type: DocumentType, language: DocumentLanguage = 'fr', size?: DocumentSize) {
  const settings = resolveDocumentPrintSettings({}, type, { language });
  // Without a `size`, the spread adds nothing and the default paper of that document type stays.
  return { settings: { ...settings, ...(size && { size }) }, printCount: 0 };
}

/** The text of a document without the shop's details at the top. */
function bodyOf(document: Parameters<typeof readDocument>[0]): string {
  // The shop's details end at the first divider. The later dividers are put back by `join`, so
  // that the snapshots still show where sections begin.
  return readDocument(document).split('\n---\n').slice(1).join('\n---\n');
}

describe('the receipt of a sale', () => {
  it('says what was sold, and what is left to pay', () => {
    // The amounts follow from each other: 1 800 + 3 500 = 5 300, less 10 % (530) is 4 770, and 3
    // 000 in cash leaves 1 770. The phone number is masked, as a receipt may be left lying around.
    expect(bodyOf(buildSaleReceiptDocument(someSale, options('sale_receipt')))).toMatchInlineSnapshot(`
      "TICKET DE VENTE
      VTE-000042
      Date | 03/03/2026 19:40
      Vendeur | Nadia
      Client | أمين بن علي
      Téléphone | 0555 •• •• 56
      ---
      Coque A52
      2 × 900 DA | 1 800 DA
      شاحن سريع 25W
      1 × 3 500 DA | 3 500 DA
      ---
      Sous-total | 5 300 DA
      Remise (10 %) | -530 DA
      Total | 4 770 DA
      Espèces | 3 000 DA
      Payé | 3 000 DA
      RESTE À PAYER (À CRÉDIT) | 1 770 DA
      ||| VTE-000042
      Merci pour votre achat"
    `);
    // The same sale on a sheet: the lines become a numbered table with the article code beside the
    // name, and spaces for signatures are added. Only the fixed texts are translated. Names stay
    // as they were entered.
    const sheet = buildSaleReceiptDocument(someSale, options('sale_receipt', 'ar', 'a5'));
    expect(bodyOf(sheet)).toMatchInlineSnapshot(`
      "وصل بيع
      VTE-000042
      التاريخ | 03/03/2026 19:40
      البائع | Nadia
      الزبون | أمين بن علي
      الهاتف | 0555 •• •• 56
      ---
      # | البيان | الكمية | سعر الوحدة | الإجمالي
      1 | Coque A52 · COQ-A52 | 2 | 900 د.ج | 1 800 د.ج
      2 | شاحن سريع 25W | 1 | 3 500 د.ج | 3 500 د.ج
      ---
      المجموع الفرعي | 5 300 د.ج
      الخصم (10 %) | -530 د.ج
      الإجمالي | 4 770 د.ج
      نقدًا | 3 000 د.ج
      المدفوع | 3 000 د.ج
      المتبقي للدفع (دين) | 1 770 د.ج
      ||| VTE-000042
      شكرًا على اقتنائكم
      ____ توقيع الزبون ____ الختم والتوقيع"
    `);
  });

  it('asks for nothing once the sale was taken back', () => {
    // Without payments the whole 4 770 DA would be open, so the missing row must come from
    // `isVoided` and not from a balance of zero.
    const sale = { ...someSale, isVoided: true, payments: [] };
    const said = bodyOf(buildSaleReceiptDocument(sale, options('sale_receipt')));
    expect(said).toContain('[VENTE ANNULÉE]');
    expect(said).not.toContain('RESTE À PAYER');
  });

  it('asks again for what was paid with a credit whose cheque has bounced', () => {
    const [cash] = someSale.payments;
    // The credit covers the whole total of 4 770 DA, and the reversal takes back exactly as much.
    const credit = { ...cash!, id: 'credit', method: 'customer_credit', amount: 477_000 } as const;
    const gone = { ...credit, id: 'gone', type: 'reversal', amount: -477_000 } as const;
    const sale = { ...someSale, payments: [credit, gone] };
    // Both entries are listed, but they add up to 0 DA paid, so the full total is due again.
    // Checking the rows as one string also fixes their order.
    expect(bodyOf(buildSaleReceiptDocument(sale, options('sale_receipt')))).toContain(
      'Total | 4 770 DA\nAvoir client | 4 770 DA\nAnnulation | -4 770 DA\nPayé | 0 DA\nRESTE À PAYER (À CRÉDIT) | 4 770 DA',
    );
  });
});

it('tells where a payment on account went', () => {
  const receipt = customerPaymentReceipt(somePayment, options('customer_payment_receipt'));
  // The 10 000 DA received are split completely: 5 000 for a repair, 1 000 for a sale and 4 000
  // kept as credit. The stamp duty of 100 DA comes on top, which makes 10 100 DA collected, and is
  // not part of that split.
  expect(bodyOf(receipt)).toMatchInlineSnapshot(`
    "REÇU DE PAIEMENT
    PAY-000051 | 03/03/2026 19:40
    ---
    Client | Entreprise Atlas
    Téléphone | 0555 •• •• 56
    ---
    MONTANT REÇU
    10 000 DA
    Chèque · 0012345
    Droit de timbre | 100 DA
    Total encaissé | 10 100 DA
    ---
    Réglé sur les réparations
    ATL-000123 | 5 000 DA
    Vente VTE-000042 | 1 000 DA
    Gardé en avoir client | 4 000 DA
    Avoir client disponible | 4 000 DA
    ---
    Encaissé par | Nadia
    ||| PAY-000051
    Merci pour votre confiance"
  `);

  // A null reference or number stands for a repair or sale of another branch. The amount must
  // still be listed, or the split would no longer add up to what was received.
  const elsewhere = {
    ...somePayment,
    allocations: [{ caseReference: null, amount: 500_000 }],
    settledSales: [{ number: null, amount: 100_000 }],
  };
  const said = bodyOf(customerPaymentReceipt(elsewhere, options('customer_payment_receipt')));
  // `Gardé` at the end shows that the credit row follows directly, with no row lost or added in
  // between.
  expect(said).toContain('Autre succursale | 5 000 DA\nVente · Autre succursale | 1 000 DA\nGardé');
});

it('reports on the drawer: what should be in it, and what was', () => {
  // Expected cash is 5 000 + 8 050 - 1 500 = 11 550 DA. The stamp duties of 50 and 5 DA are
  // already contained in the rows above them and are not counted again. The notes and coins make
  // 11 500 DA, hence the difference of -50. The card payments are for information and stay out of
  // the sum.
  expect(bodyOf(zReport(someDrawer, options('z_report').settings))).toMatchInlineSnapshot(`
    "RAPPORT Z — CLÔTURE DE CAISSE
    CAI-000012
    Succursale | Bab Ezzouar
    Ouverte le | 03/03/2026 09:05 · Nadia
    Clôturée le | 03/03/2026 19:40
    ---
    Fond de caisse | 5 000 DA
    Espèces
    Acomptes (2) | 8 050 DA
      dont droit de timbre | 50 DA
    Entrées espèces | 8 050 DA
    Dépenses
    19:40 · Transport · Taxi | 1 000 DA
    Total dépenses | 1 000 DA
    Remboursements (1) | 500 DA
      dont droit de timbre | 5 DA
    Sorties espèces | 1 500 DA
    ---
    Espèces attendues | 11 550 DA
    Espèces comptées | 11 500 DA
    Écart | -50 DA
    Billets et pièces
    2 000 DA × 5 | 10 000 DA
    50 DA × 30 | 1 500 DA
    Autres moyens (information)
    Carte / TPE | 1 200 DA
    Manque une pièce
    ____ Caissier ____ Responsable
    Édité le 03/03/2026 19:40"
  `);
  // A negative expense is money that came back, here 3 000 DA for a used device.
  const givenBack = {
    ...someDrawer.expenses[0]!,
    category: 'used_device_purchase',
    amount: -300_000,
  } as const;
  const back = zReport({ ...someDrawer, expenses: [givenBack] }, options('z_report').settings);
  // It must appear among the cash received, with a positive amount. `[^é]+` cannot run past the
  // heading `Dépenses`, so the match fails if the row is listed with the expenses. The `s` flag
  // lets `.*` reach over several lines to the total.
  expect(bodyOf(back)).toMatch(
    /Espèces\n[^é]+\n19:40 · Rachat d'appareil d'occasion · Taxi \| 3 000 DA\n.*Entrées/s,
  );
  // Cash that was collected before the drawer was opened.
  const totals = { ...someDrawer.totals, lateCash: 200_000 };
  const late = zReport({ ...someDrawer, totals }, options('z_report').settings);
  // Without the `s` flag, `.*` stays on one line, so the detail must be the very next row after
  // the expected cash. The two spaces are its indent.
  expect(bodyOf(late)).toMatch(/Espèces attendues .*\n {2}dont encaissées avant l'ouverture \| 2 000 DA\n/);
  // A session without a closing time is still running, so its report can only be provisional.
  const session = { ...someDrawer.session, number: '', closedAt: null };
  const open = zReport({ ...someDrawer, session }, options('z_report', 'ar').settings);
  // The reference also names the PDF file, so it must not be empty.
  expect(open.reference).toBe('Z');
  expect(bodyOf(open)).toContain('[مؤقت — الصندوق مفتوح]');
  // Nothing has been counted while the drawer is open, so the row for counted cash is left out.
  expect(bodyOf(open)).not.toContain('النقد المعدود');
});

it('offers a repair and goods, whose amounts add up on a roll and on a sheet', () => {
  // The device costs 1 500 + 4 500 - 100 = 5 900 DA and the goods 2 × 900 - 100 = 1 700, together
  // 7 600. Less 101 that is 7 499, which equals 6 302 before tax plus 1 197 of tax. The rounding
  // of 1 DA leads to 7 500.
  expect(bodyOf(buildQuoteDocument(someQuote, options('quote', 'fr', '80mm')))).toMatchInlineSnapshot(`
    "DEVIS
    DEV-000009
    Rév. 2
    Date | 03/03/2026
    Valable jusqu'au | 18/03/2026
    Client | أمين بن علي
    ---
    1. Samsung A52 | 5 900 DA
    Smartphone
    Panne signalée : Écran cassé
      Main d'œuvre | 1 500 DA
      Écran A52 1 × 4 500 DA | 4 500 DA
      Remise appareil | −100 DA
    Articles
    Coque
    2 × 900 DA · Remise −100 DA | 1 700 DA
    ---
    Sous-total | 7 600 DA
    Remise | −101 DA
    Total HT | 6 302 DA
    TVA 19 % | 1 197 DA
    Arrondi | 1 DA
    Total TTC | 7 500 DA
    ||| DEV-000009
    ---
    Devis valable pour la durée indiquée, sous réserve de la découverte d'une panne supplémentaire. Les prix sont indiqués par appareil.
    ____ Bon pour accord — signature client ____ Cachet atelier"
  `);
  const sheet = buildQuoteDocument(someQuote, options('quote', 'ar'));
  // The second section holds the tables. Goods have a table of their own, without the column for
  // numbers. Rows for the device, its labour and its discount leave quantity and unit price empty,
  // so that the amounts stay in the last column.
  expect(bodyOf(sheet).split('\n---\n')[1]).toMatchInlineSnapshot(`
    "# | البيان | الكمية | سعر الوحدة | المبلغ
    1 | Samsung A52 · هاتف ذكي |  |  | 5 900 د.ج
     | العطل المُبلَّغ عنه : Écran cassé
     | اليد العاملة |  |  | 1 500 د.ج
     | Écran A52 | 1 | 4 500 د.ج | 4 500 د.ج
     | تخفيض الجهاز |  |  | −100 د.ج
    المواد
    البيان | الكمية | سعر الوحدة | المبلغ
    Coque · الخصم −100 د.ج | 2 | 900 د.ج | 1 700 د.ج"
  `);
});

it('adds up as it is read where percentages leave centimes', () => {
  const [device] = someQuote.devices;
  // In dinars: labour 1 005, a discount of 100.50, and so a subtotal of 904.50. Two of these
  // values cannot be printed exactly in whole dinars.
  const cheaper = { ...device!, laborPrice: 100_500, lines: [], discountAmount: 10_050, subtotal: 90_450 };
  // The same device twice, so that the lost centimes add up. Both are printed as number 1, because
  // the number comes with the device and not from its place in the list.
  const quote = { ...someQuote, devices: [cheaper, cheaper], counterLines: [], taxes: undefined };
  const totals = { subtotal: 180_900, discountAmount: 0, roundingAdjustment: 0, total: 180_900 };
  const said = bodyOf(buildQuoteDocument({ ...quote, ...totals }, options('quote', 'fr', '80mm')));
  // Picks the rows that end with an amount. 904.50 is printed as 905, and the discount as 100
  // rather than 101, because 1 005 - 100 = 905. Twice 905 is 1 810, one more than the true total
  // of 1 809, and the rounding row makes up for it.
  expect(said.match(/^.* \| .* DA$/gm)).toEqual([
    '1. Samsung A52 | 905 DA',
    "  Main d'œuvre | 1 005 DA",
    '  Remise appareil | −100 DA',
    '1. Samsung A52 | 905 DA',
    "  Main d'œuvre | 1 005 DA",
    '  Remise appareil | −100 DA',
    'Arrondi | -1 DA',
    'Total | 1 809 DA',
  ]);
});

it('has the seller of a used device sign who they are, until their data are erased', () => {
  // `fr_ar` prints both languages: short texts side by side, and long ones as two paragraphs,
  // French first.
  const slip = options('used_device_purchase_slip', 'fr_ar');
  // `copy` adds the mark that says whose copy it is. The identity number appears with its last
  // four digits only, in the table and in both declarations, and the phone number is masked too.
  expect(bodyOf(buildPurchaseSlipDocument(someSlip, { ...slip, copy: 'seller' }))).toMatchInlineSnapshot(`
    "BON D'ACHAT · APPAREIL D'OCCASION · وصل شراء · جهاز مستعمل
    OCC-000003
    [Exemplaire du vendeur · نسخة البائع]
    Date · التاريخ | 03/03/2026 19:40
    Acheté par · اشتراه | Nadia
    ---
    Appareil · الجهاز
    iPhone 12 · Bleu · 128 Go
    IMEI / N° de série · IMEI / الرقم التسلسلي : 356938035643809
    État · الحالة : Choc, Rayures
    Tactile · اللمس : OK · سليم
    PRIX D'ACHAT PAYÉ · ثمن الشراء المدفوع
    35 000 DA
    ---
    Vendeur · البائع
    Nom · الاسم | يوسف حمدي
    Pièce d'identité · وثيقة الهوية | carte nationale · بطاقة التعريف الوطنية ••••3210
    Téléphone · الهاتف | 0661 •• •• 56
    ---
    Je soussigné(e) يوسف حمدي, identifié(e) par carte nationale n° ••••3210, déclare : (1) être le propriétaire légitime de l'appareil décrit ci-dessus ou être autorisé(e) par lui à le vendre ; (2) que cet appareil n'est ni volé, ni perdu, ni gagé, ni grevé d'un droit au profit d'un tiers ; (3) avoir supprimé, ou m'engager à supprimer, tout compte (iCloud, Google…) et tout verrouillage lié à l'appareil ; (4) être majeur(e) ; (5) que les informations ci-dessus sont exactes. Je reconnais avoir reçu la somme de 35 000 DA.
    أنا الموقّع(ة) أدناه يوسف حمدي، حامل(ة) بطاقة التعريف الوطنية رقم ••••3210، أصرّح بما يلي: (1) أنني المالك الشرعي للجهاز الموصوف أعلاه أو مخوَّل(ة) من مالكه ببيعه؛ (2) أن هذا الجهاز ليس مسروقًا ولا ضائعًا ولا مرهونًا ولا مثقلًا بأي حق لفائدة الغير؛ (3) أنني حذفت، أو أتعهد بحذف، كل حساب (iCloud، Google…) وكل قفل مرتبط بالجهاز؛ (4) أنني بالغ(ة) سن الرشد؛ (5) أن المعلومات أعلاه صحيحة. وأقرّ باستلامي مبلغ 35 000 DA.
    ____ Signature du vendeur · توقيع البائع ____ Cachet et signature de l'atelier · ختم وتوقيع الورشة
    Protection des données (loi 18-07) : Atelier Benali (0550 12 34 56) enregistre vos nom, téléphone, type et numéro de pièce d'identité, photo de la pièce et signature, afin de prouver l'origine de l'appareil acheté et de répondre aux réquisitions des autorités. Ces données sont conservées 36 mois puis effacées. Elles ne sont communiquées qu'aux autorités qui les demandent légalement, et sont hébergées de façon chiffrée chez notre prestataire informatique dans l'Union européenne. Vous pouvez demander l'accès à vos données et leur rectification auprès de Atelier Benali. Sans pièce d'identité, l'achat ne peut pas avoir lieu.
    حماية المعطيات الشخصية (القانون 18-07): يسجّل Atelier Benali (0550 12 34 56) اسمكم ورقم هاتفكم ونوع ورقم وثيقة هويتكم وصورتها وتوقيعكم، وذلك لإثبات مصدر الجهاز المشترى والرد على تسخيرات السلطات. تُحفظ هذه المعطيات مدة 36 شهرًا ثم تُمحى. ولا تُبلَّغ إلا للسلطات التي تطلبها قانونًا، وهي مستضافة بشكل مشفّر لدى مزوّدنا التقني في الاتحاد الأوروبي. يمكنكم طلب الاطلاع على معطياتكم وتصحيحها لدى Atelier Benali. لا يمكن إتمام الشراء دون تقديم وثيقة الهوية.
    ||| OCC-000003"
  `);
  // The two fields go together: an erased seller has neither a name nor further data.
  const erased = { ...someSlip, sellerName: null, sellerData: undefined };
  // The last section now has one sentence per language in place of the seller's details. The
  // declaration, the signatures and the notice on data protection are gone, while the barcode
  // remains.
  expect(bodyOf(buildPurchaseSlipDocument(erased, slip)).split('\n---\n').at(-1)).toMatchInlineSnapshot(`
    "Vendeur · البائع
    Données du vendeur effacées à la fin de la durée de conservation.
    مُحيت معطيات البائع عند انقضاء مدة الحفظ.
    ||| OCC-000003"
  `);
  // The last four digits of `12-34` would be the whole number, so nothing but dots is shown. An
  // entry without any digit or letter counts as missing, just like null.
  expect([maskIdNumber('12-34'), maskIdNumber(' - '), maskIdNumber(null)]).toEqual([
    '••••',
    undefined,
    undefined,
  ]);
});
