import { type Text, text } from '#core/l10n/text.ts';
import { docLogo, docText } from './blocks.ts';
import type { DocBlock, DocText } from './document.ts';
import type { DocumentTexts } from './document-texts.ts';

// The blocks at the top and bottom of most documents.

export interface DocumentShop {
  /** Empty if the shop has no name. */
  readonly name: string;
  readonly address: string | undefined;
  /** Formatted for reading. */
  readonly phones: readonly string[];
  readonly email: string | undefined;
  readonly logo: Uint8Array<ArrayBuffer> | undefined;
  /** Its registration numbers. */
  readonly legal: readonly { readonly label: string; readonly value: string }[];
}

const duplicate = text('DUPLICATA', 'DUPLICATE', 'نسخة مكررة');

/** The mark on copies of a document that was printed before. */
export function duplicateMarkText(t: DocumentTexts, isDuplicate: boolean): string | undefined {
  return isDuplicate ? t.join(duplicate) : undefined;
}

export function duplicateMarkBlocks(t: DocumentTexts, isDuplicate: boolean): DocBlock[] {
  const mark = duplicateMarkText(t, isDuplicate);
  return mark ? [docText(mark, { style: 'bold', align: 'center', boxed: true })] : [];
}

export function shopHeaderBlocks(
  shop: DocumentShop,
  { showLogo, showLegalIds }: { showLogo: boolean; showLegalIds: boolean },
): DocBlock[] {
  const small = { style: 'small', align: 'center' } as const;
  // Keeps each number on the same line as its name.
  const legal = shop.legal
    .map(({ label, value }) => `${label} : ${value}`.replaceAll(' ', '\u00a0'))
    .join(' · ');
  return [
    showLogo && shop.logo && docLogo(shop.logo),
    documentTitleBlock(shop.name),
    shop.address && docText(shop.address, small),
    shop.phones.length > 0 && docText(shop.phones.join(' · '), { ...small, ltr: true }),
    shop.email && docText(shop.email, { ...small, ltr: true }),
    showLegalIds && legal && docText(legal, { style: 'tiny', align: 'center' }),
  ].filter((block) => typeof block === 'object');
}

export function documentTitleBlock(title: string): DocText {
  return docText(title, { style: 'title', align: 'center' });
}

/** The shop's own conditions, or else the standard ones of the document. */
export function conditionsBlocks(
  conditions: string | undefined,
  t: DocumentTexts,
  standard: Text,
): DocBlock[] {
  const paragraphs = conditions ? [conditions] : t.lines(standard);
  return paragraphs.map((words, index) => docText(words, { style: 'tiny', align: index ? 'end' : 'start' }));
}

export function footerBlocks(footer: string | undefined): DocBlock[] {
  return footer ? [docText(footer, { style: 'small', align: 'center' })] : [];
}
