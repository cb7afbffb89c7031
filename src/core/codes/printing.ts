/*
 * Declares the stored codes for printing: what is printed, the role of a printer, how it is
 * connected, the language it is sent and whether a page goes out as image or text. None of the
 * sets has a fallback, so `read` gives undefined for an unknown code and the caller decides what
 * to do. The sets do not refer to each other, so nothing here rules out a combination, such as a
 * language that does not suit a connection.
 */
import { type CodeOf, codes } from '#core/data/codes.ts';
import { text } from '#core/l10n/text.ts';

/**
 * Labels are not unique: `payment_receipt` and `customer_payment_receipt` read the same in all
 * three languages. Compare codes, never labels.
 */
export const documentTypes = codes({
  item_label: text('Étiquettes', 'Labels', 'ملصقات'),
  intake_receipt: text('Reçu de dépôt', 'Intake receipt', 'وصل الإيداع'),
  quote: text('Devis', 'Quote', 'عرض سعر'),
  invoice: text('Facture', 'Invoice', 'فاتورة'),
  delivery_note: text('Bon de livraison', 'Delivery note', 'وصل تسليم'),
  payment_receipt: text('Reçu de paiement', 'Payment receipt', 'وصل دفع'),
  warranty_card: text('Bon de garantie', 'Warranty card', 'شهادة ضمان'),
  customer_statement: text('Relevé client', 'Customer statement', 'كشف حساب الزبون'),
  z_report: text('Rapport Z (caisse)', 'Z report (cash)', 'تقرير Z (الصندوق)'),
  part_label: text('Étiquette de pièce', 'Part label', 'ملصق قطعة الغيار'),
  workshop_card: text('Fiche atelier', 'Workshop card', 'بطاقة الورشة'),
  sale_receipt: text('Reçu de vente', 'Sale receipt', 'وصل بيع'),
  used_device_purchase_slip: text("Bon d'achat", 'Purchase slip', 'وصل الشراء'),
  customer_payment_receipt: text('Reçu de paiement', 'Payment receipt', 'وصل دفع'),
  test_page: text('test_page', 'test_page', 'test_page'),
});

export type DocumentType = CodeOf<typeof documentTypes>;

export const printerRoles = codes({
  receipt: text('Reçus', 'Receipts', 'الوصولات'),
  label: text('Étiquettes', 'Labels', 'الملصقات'),
  a4: text('Documents A4 / A5', 'A4 / A5 documents', 'وثائق A4 / A5'),
});

export type PrinterRole = CodeOf<typeof printerRoles>;

/**
 * Codes match exactly, capitals included: 'windowsSpooler' is known, while 'windowsspooler' reads
 * as undefined.
 */
export const printerConnections = codes({
  bluetooth: text('Bluetooth', 'Bluetooth', 'بلوتوث'),
  usb: text('USB', 'USB', 'USB'),
  network: text('Wi-Fi / réseau', 'Wi-Fi / network', 'واي فاي / شبكة'),
  windowsSpooler: text('Imprimante Windows', 'Windows printer', 'طابعة Windows'),
  systemDialog: text("Boîte d'impression du système", 'System print dialog', 'نافذة الطباعة في النظام'),
});

export type PrinterConnection = CodeOf<typeof printerConnections>;

export const printerLanguages = codes({
  escpos: text('ESC/POS (ticket)', 'ESC/POS (receipt)', 'ESC/POS (تذكرة)'),
  zpl: text('ZPL (Zebra)', 'ZPL (Zebra)', 'ZPL (Zebra)'),
  tspl: text('TSPL (TSC, Xprinter)', 'TSPL (TSC, Xprinter)', 'TSPL (TSC، Xprinter)'),
  brotherRaster: text('Brother QL (via PDF)', 'Brother QL (via PDF)', 'Brother QL (عبر PDF)'),
  pdf: text('PDF (pilote du système)', 'PDF (system driver)', 'PDF (برنامج تشغيل النظام)'),
});

export type PrinterLanguage = CodeOf<typeof printerLanguages>;

/**
 * The key `text` is only a property name; the calls beside it still reach the imported `text`
 * function.
 */
export const printModes = codes({
  raster: text('Image (toutes langues)', 'Image (any language)', 'صورة (كل اللغات)'),
  text: text(
    'Texte (rapide, latin seulement)',
    'Text (fast, Latin only)',
    'نص (سريع، بالحروف اللاتينية فقط)',
  ),
});

export type PrintMode = CodeOf<typeof printModes>;
