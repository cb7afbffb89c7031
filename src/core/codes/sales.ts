/*
 * Declares the stored codes for selling: price tiers, the status of a sale and the status of a
 * quote. Each set has a fallback, so `read` always gives a usable code. The sets only name the
 * statuses; which may follow which is not checked here.
 */
import { type CodeOf, codes } from '#core/data/codes.ts';
import { text } from '#core/l10n/text.ts';

export const priceTiers = codes(
  {
    retail: text('Détail (A)', 'Retail (A)', 'التجزئة (A)'),
    semi_wholesale: text('Demi-gros (B)', 'Semi-wholesale (B)', 'نصف الجملة (B)'),
    wholesale: text('Gros (C)', 'Wholesale (C)', 'الجملة (C)'),
  },
  'retail',
);

export type PriceTier = CodeOf<typeof priceTiers>;

/** The price tier in one letter, for places with little room. */
export const priceTierLetters = {
  retail: 'A',
  semi_wholesale: 'B',
  wholesale: 'C',
} as const satisfies Record<PriceTier, string>;

/**
 * An unknown status reads as `completed`, not as `voided`.
 */
export const saleStatuses = codes(
  {
    completed: text('Validée', 'Completed', 'مكتمل'),
    voided: text('Annulée', 'Voided', 'ملغى'),
  },
  'completed',
);

/**
 * An unknown status reads as `draft`: `quoteStatuses.read('lost')` gives 'draft'.
 */
export const quoteStatuses = codes(
  {
    draft: text('Brouillon', 'Draft', 'مسودة'),
    sent: text('Envoyé', 'Sent', 'مُرسل'),
    accepted: text('Accepté', 'Accepted', 'مقبول'),
    refused: text('Refusé', 'Refused', 'مرفوض'),
    expired: text('Expiré', 'Expired', 'منتهي الصلاحية'),
    converted: text('Converti', 'Converted', 'محوَّل'),
    cancelled: text('Annulé', 'Cancelled', 'ملغى'),
  },
  'draft',
);

export type QuoteStatus = CodeOf<typeof quoteStatuses>;
