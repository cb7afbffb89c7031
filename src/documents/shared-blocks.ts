import { type Text, text } from '#core/l10n/text.ts';
import { docLogo, docText } from './blocks.ts';
import type { DocBlock, DocText } from './document.ts';
import type { DocumentTexts } from './document-texts.ts';

// What most documents begin and end with.

/** The shop as its documents show it. */
export interface DocumentShop {
  /** Empty when the shop has none. */
  readonly name: string;
  readonly address: string | undefined;
  /** As they are read. */
  readonly phones: readonly string[];
  readonly email: string | undefined;
  readonly logo: Uint8Array<ArrayBuffer> | undefined;
  /** The numbers of its registrations. */
  readonly legal: readonly { readonly label: string; readonly value: string }[];
}

const duplicate = text('DUPLICATA', 'DUPLICATE', 'نسخة مكررة');

/** What a document that was printed before is marked with. */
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
  // A number stays with its name at the end of a line.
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

/** The shop's own conditions, or else those that the document has for every shop. */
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
