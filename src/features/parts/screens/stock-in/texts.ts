/*
 * Holds the wording of the stock-in form in French, English and Arabic, in that order. Components
 * pass an entry to the translating function, together with values for the names in braces. Those
 * names must be the same in all three languages and match what the caller passes.
 */
import { text } from '#core/l10n/text.ts';

export const noAccess = text(
  "Vous n'avez pas accès à l'entrée de stock.",
  'You do not have access to stock in.',
  'ليست لديك صلاحية الوصول إلى إدخال المخزون.',
);
export const recordStockIn = text("Valider l'entrée", 'Record stock in', 'تأكيد الإدخال');
/**
 * Given to the part finder for parts whose stock is not counted.
 */
export const notTracked = text(
  "{name} : stock non suivi, pas d'entrée de stock.",
  '{name}: stock not tracked, no stock in.',
  '{name}: مخزون غير متتبَّع، لا إدخال للمخزون.',
);
export const isActivated = text(
  "Cette pièce est désactivée. L'entrée la réactive.",
  'This part is deactivated. The stock in activates it again.',
  'هذه القطعة معطّلة. سيُعاد تفعيلها مع الإدخال.',
);
export const receivedParts = text('Pièces reçues', 'Received parts', 'القطع المستلمة');
/**
 * A line follows this default unless its own supplier or invoice is switched on.
 */
export const supplierHint = text(
  'Par défaut pour toutes les lignes',
  'Default for every line',
  'افتراضي لجميع الأسطر',
);
export const reference = text('Réf. facture / bon', 'Invoice / delivery ref.', 'مرجع الفاتورة / الوصل');
export const total = text('Total', 'Total', 'الإجمالي');
export const quantity = text('Quantité', 'Quantity', 'الكمية');
export const lastBuyPrice = text(
  "Dernier prix d'achat : {amount}",
  'Last buy price: {amount}',
  'آخر سعر شراء: {amount}',
);
export const entry = text('Saisie', 'Entry', 'طريقة الإدخال');
export const inPieces = text('Pièces', 'Pieces', 'قطع');
export const inPacks = text('Lots de {count}', 'Packs of {count}', 'عبوات من {count}');
/**
 * Shown in pack mode only: 2 packs of 10 read as 20 pieces.
 */
export const piecesInAll = text('= {count} pièces', '= {count} pieces', 'عدد القطع: {count}');
export const otherSource = text(
  'Autre fournisseur ou facture',
  'Other supplier or invoice',
  'مورّد أو فاتورة أخرى',
);
/**
 * Serves twice in a line: as the option for no supplier of its own, and as the hint below its
 * reference.
 */
export const asStockIn = text("Celui de l'entrée", 'As the stock in', 'نفس قيمة الإدخال');
/**
 * One such row per changed price follows the success message. {before} is a dash if the part had
 * no price yet.
 */
export const priceChanged = text(
  "{name} : prix d'achat {before} → {after}",
  '{name}: buy price {before} → {after}',
  '{name}: سعر الشراء {before} → {after}',
);
export const notRecorded = text(
  "Impossible d'enregistrer l'entrée de stock.",
  'Could not record the stock in.',
  'تعذّر تسجيل إدخال المخزون.',
);
