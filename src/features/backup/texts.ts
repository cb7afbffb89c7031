/*
 * Holds the message for a backup request that needs the owner.
 */
import { text } from '#core/l10n/text.ts';

export const ownerOnly = text("Réservé au propriétaire de l'atelier.", 'Owner only.', 'مخصص لمالك الورشة.');
