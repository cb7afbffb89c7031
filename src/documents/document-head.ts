import type { Text } from '#core/l10n/text.ts';
import { docBlocks, docDivider, docText } from './blocks.ts';
import type { DocBlock } from './document.ts';
import type { DocumentPage } from './print-document.ts';
import {
  type DocumentShop,
  documentTitleBlock,
  duplicateMarkBlocks,
  shopHeaderBlocks,
} from './shared-blocks.ts';

/** The top of an invoice: the shop with its registration numbers, and the document's title. */
export function letterhead(
  { t, settings, isDuplicate }: DocumentPage,
  shop: DocumentShop,
  title: Text,
  { showLegalIds = true } = {},
): DocBlock[] {
  return docBlocks(
    duplicateMarkBlocks(t, isDuplicate),
    shopHeaderBlocks(shop, { showLogo: settings.showLogo, showLegalIds }),
    docDivider(),
    documentTitleBlock(t.join(title)),
  );
}

/** The top of a receipt: the shop, the title and a large number. */
export function documentHead(
  page: DocumentPage,
  shop: DocumentShop,
  title: Text,
  reference: string,
): DocBlock[] {
  return docBlocks(
    letterhead(page, shop, title, { showLegalIds: page.shows('shop_legal_ids') }),
    docText(reference, { style: 'huge', align: 'center', ltr: true }),
  );
}
