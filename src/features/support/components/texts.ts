/*
 * Holds the texts of the attachments field in French, English and Arabic.
 */
import { text } from '#core/l10n/text.ts';

export const attach = text("Captures d'écran ou PDF", 'Screenshots or PDF', 'لقطات شاشة أو PDF');
/**
 * The size is written out, so it has to follow MOST_BYTES.
 */
export const tooLarge = text(
  '« {name} » dépasse 5 Mo : choisissez un fichier plus léger.',
  '“{name}” is over 5 MB: choose a smaller file.',
  '«{name}» يتجاوز 5 ميغابايت: اختر ملفًا أصغر.',
);
