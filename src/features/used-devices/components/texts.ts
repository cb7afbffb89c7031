/*
 * Stands in for the seller's name and number once they are purged.
 */
import { text } from '#core/l10n/text.ts';

export const sellerErased = text('données du vendeur effacées', 'seller data erased', 'تم محو معطيات البائع');
