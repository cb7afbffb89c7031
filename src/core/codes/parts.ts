/*
 * Declares the stored codes for spare parts and their stock, with labels in French, English and
 * Arabic. Each set goes through `codes`, which lists the keys in the order written here, checks
 * stored values against them and returns the second argument, if there is one, for an unknown
 * value. The keys are what gets stored, so after a rename the rows with the old key read as
 * unknown. Labels can change freely.
 */
import { type CodeOf, codes } from '#core/data/codes.ts';
import { text } from '#core/l10n/text.ts';

/**
 * No fallback here: an unknown quality reads as undefined, and the caller has to handle that.
 */
export const partQualities = codes({
  original: text('Origine', 'Original', 'أصلي'),
  oem: text('OEM', 'OEM', 'OEM'),
  copy: text('Copie', 'Copy', 'نسخة'),
  refurbished: text('Reconditionné', 'Refurbished', 'مُجدَّد'),
});

export type PartQuality = CodeOf<typeof partQualities>;

/**
 * An unknown unit reads as `piece`: `partUnits.read('kg')` gives 'piece'.
 */
export const partUnits = codes(
  {
    piece: text('Pièce', 'Piece', 'قطعة'),
    set: text('Lot', 'Set', 'طقم'),
    ml: text('ml', 'ml', 'مل'),
    g: text('g', 'g', 'غ'),
    m: text('m', 'm', 'م'),
  },
  'piece',
);

/** How a part's price is set: fixed, calculated from the buying price, or typed at each sale. */
export const partPriceModes = codes(
  {
    fixed: text('Prix fixe', 'Fixed price', 'سعر ثابت'),
    margin: text('Marge %', 'Margin %', 'هامش %'),
    open: text('Prix libre', 'Open price', 'سعر حرّ'),
  },
  'fixed',
);

/** How far a part has come in a repair. */
export const casePartStates = codes(
  {
    planned: text('Prévue', 'Planned', 'مخططة'),
    reserved: text('Réservée', 'Reserved', 'محجوزة'),
    used: text('Utilisée', 'Used', 'مستعملة'),
    returned: text('Retournée', 'Returned', 'مُرجعة'),
  },
  'used',
);

export type CasePartState = CodeOf<typeof casePartStates>;

/**
 * The codes carry labels only, so nothing here says whether a movement adds or removes stock. An
 * unknown type reads as `adjustment`.
 */
export const stockMovementTypes = codes(
  {
    purchase: text('Achat', 'Purchase', 'شراء'),
    case_use: text('Utilisé', 'Used', 'استعمال'),
    case_return: text('Retour', 'Return', 'إرجاع'),
    adjustment: text('Ajustement', 'Adjustment', 'تعديل'),
    transfer_out: text('Transfert sortant', 'Transfer out', 'تحويل صادر'),
    transfer_in: text('Transfert entrant', 'Transfer in', 'تحويل وارد'),
    initial: text('Stock initial', 'Initial stock', 'مخزون أولي'),
    sale: text('Vente', 'Sale', 'بيع'),
    sale_return: text('Retour de vente', 'Sale return', 'إرجاع بيع'),
    supplier_return: text('Retour fournisseur', 'Return to supplier', 'إرجاع إلى المورد'),
  },
  'adjustment',
);

export type StockMovementType = CodeOf<typeof stockMovementTypes>;

/**
 * After `read`, an unknown reason looks the same as a stored `other`; only `has` tells them apart.
 */
export const stockAdjustmentReasons = codes(
  {
    damaged: text('Endommagé', 'Damaged', 'تالف'),
    lost: text('Perdu', 'Lost', 'مفقود'),
    found: text('Retrouvé', 'Found', 'عُثر عليه'),
    count_correction: text('Correction inventaire', 'Count correction', 'تصحيح الجرد'),
    other: text('Autre', 'Other', 'أخرى'),
  },
  'other',
);

export type StockAdjustmentReason = CodeOf<typeof stockAdjustmentReasons>;
