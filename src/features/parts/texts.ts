/*
 * Gives the parts feature its shared labels and messages, built with `text` in the order French,
 * English, Arabic or taken over from the core `words`. The entries carry all three languages at
 * once, so a component has to resolve them for the current one, the way the payment components do
 * with `t` from `useText`.
 */
import { text } from '#core/l10n/text.ts';
import * as words from '#core/l10n/words.ts';

// Words that several screens share. Each screen keeps its own words in a `texts.ts` beside it.

export const partsAndStock = text('Pièces & stock', 'Parts & stock', 'القطع والمخزون');
export const newPart = text('Nouvelle pièce', 'New part', 'قطعة جديدة');
export const stockIn = text('Entrée de stock', 'Stock in', 'إدخال مخزون');
export const inventoryCount = text('Inventaire', 'Inventory count', 'الجرد');
export const returnToSupplier = text('Retour fournisseur', 'Return to supplier', 'إرجاع إلى المورد');
export const adjustStock = text('Ajustement', 'Adjust', 'تعديل المخزون');
/**
 * Names the action. The state that results has its own entry, `inactive`, because the two differ
 * in each language.
 */
export const deactivate = text('Désactiver', 'Deactivate', 'تعطيل');

/**
 * Labels for the fields of a part, looked up by key. `name` and `supplier` are the core words
 * themselves, so a change to their wording belongs there and reaches other users of those words
 * too. Close pairs are separate on purpose: `brand` is not `partBrand`, and `compatible` differs
 * from `compatibleWith` in French and English although the Arabic is the same.
 */
export const partFields = {
  sku: text('Référence (SKU)', 'SKU', 'المرجع (SKU)'),
  name: words.name,
  category: text('Catégorie', 'Category', 'الفئة'),
  supplier: words.supplier,
  quality: text('Qualité', 'Quality', 'الجودة'),
  brand: text('Marque', 'Brand', 'العلامة'),
  stock: text('Stock', 'Stock', 'المخزون'),
  buyPrice: text("Prix d'achat", 'Buy price', 'سعر الشراء'),
  sellPrice: text('Prix de vente', 'Sell price', 'سعر البيع'),
  margin: text('Marge', 'Margin', 'الهامش'),
  location: text('Emplacement', 'Location', 'المكان'),
  barcode: text('Code-barres', 'Barcode', 'الرمز الشريطي'),
  compatible: text('Compatible', 'Compatible', 'متوافقة مع'),
  active: text('Active', 'Active', 'مفعّلة'),
  unit: text('Unité', 'Unit', 'الوحدة'),
  semiWholesale: text('Prix semi-gros B', 'Semi-wholesale price B', 'سعر نصف الجملة B'),
  wholesale: text('Prix de gros C', 'Wholesale price C', 'سعر الجملة C'),
  partBrand: text('Marque de la pièce', 'Part brand', 'علامة القطعة'),
  packQty: text('Pièces par lot', 'Pieces per pack', 'القطع في العبوة'),
  alertThreshold: text("Seuil d'alerte", 'Alert threshold', 'حد التنبيه'),
  compatibleWith: text('Compatible avec', 'Compatible with', 'متوافقة مع'),
  unitCost: text('Coût unitaire', 'Unit cost', 'تكلفة الوحدة'),
};

export const partNotLoaded = text(
  'Impossible de charger la pièce.',
  'Could not load the part.',
  'تعذّر تحميل القطعة.',
);

export const universal = text('Universel', 'Universal', 'قطع عامة');
export const openPrice = text('Prix libre', 'Open price', 'سعر حرّ');
/**
 * The French and Arabic forms are feminine to agree with “pièce” and “قطعة”, so they do not suit a
 * masculine noun.
 */
export const inactive = text('Inactive', 'Inactive', 'معطّلة');

/**
 * Speaks only of creating or editing a part. A return to a supplier has its own message below, so
 * that the user reads which action has to wait.
 */
export const needsConnection = text(
  'Créer ou modifier une pièce nécessite une connexion. Réessayez une fois en ligne.',
  'Creating or editing a part needs a connection. Try again once online.',
  'إنشاء قطعة أو تعديلها يحتاج إلى الإنترنت. أعد المحاولة عند الاتصال بالإنترنت.',
);
export const returnNeedsConnection = text(
  'Un retour fournisseur nécessite une connexion. Réessayez une fois en ligne.',
  'Returning goods to a supplier needs a connection. Try again once online.',
  'إرجاع البضاعة إلى المورد يحتاج إلى الإنترنت. أعد المحاولة عند الاتصال بالإنترنت.',
);
export const printLabels = text('Étiquettes', 'Labels', 'ملصقات');
