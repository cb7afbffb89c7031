import { text } from '#core/l10n/text.ts';

export const importExport = text('Import / Export', 'Import / Export', 'الاستيراد / التصدير');

export const ownerOnly = text("Réservé au propriétaire de l'atelier.", 'Owner only.', 'مخصص لمالك الورشة.');
