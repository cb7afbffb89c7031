/*
 * Defines the columns of the part list: how each cell is drawn, what it sorts by and how much room
 * it takes. Cells and sort keys are separate, so a column can show a badge or formatted money and
 * still sort by the plain number or lower-case text behind it. The language is needed for the
 * category names and for the label of parts that fit everything.
 */
import type { Language } from '#core/l10n/text.ts';
import { useFormats } from '#core/l10n/use-formats.ts';
import { MoneyText } from '#core/ui/figures/money-text.tsx';
import { orDash } from '#core/ui/figures/or-dash.tsx';
import type { Column } from '#core/ui/list/column.ts';
import { menuColumn } from '#core/ui/list/menu-column.tsx';
import { PartName } from '../../components/part-name.tsx';
import { PartPhoto } from '../../components/part-photo.tsx';
import { SellPrice } from '../../components/sell-price.tsx';
import { StockBadge } from '../../components/stock-badge.tsx';
import { compatibleModelLabel } from '../../data/catalogue/compatible-models.ts';
import { partMarginBp } from '../../data/catalogue/part-price.ts';
import { locationOf, type PartSummary } from '../../data/catalogue/part-summary.ts';
import { availableQty } from '../../data/stock/stock-level.ts';
import { partFields, universal } from '../../texts.ts';
import styles from './part-columns.module.css';

/**
 * The columns of the list, with category names in the given language. Members who may not see costs get no columns for
 * them.
 */
export function partColumns(language: Language, seesCosts: boolean): readonly Column<PartSummary>[] {
  const categoryOf = ({ category }: PartSummary) => category?.[language];
  // Cost columns are written in place as false when the member may not see them, which keeps the
  // order of the columns readable here. The last line takes them out.
  const columns: readonly (Column<PartSummary> | false)[] = [
    {
      key: 'sku',
      title: partFields.sku,
      // Isolated as left-to-right, so that a SKU with digits and dashes is not reordered on an
      // Arabic page.
      value: ({ sku }) => sku && <bdi dir="ltr">{sku}</bdi>,
      sort: ({ sku }) => sku?.toLowerCase(),
      minWidth: 120,
    },
    {
      key: 'name',
      title: partFields.name,
      value: (part) => <PictureAndName part={part} />,
      sort: ({ name }) => name.toLowerCase(),
      share: 3,
      minWidth: 200,
    },
    { key: 'category', title: partFields.category, value: categoryOf, sort: categoryOf, desktopOnly: true },
    {
      key: 'stock',
      title: partFields.stock,
      value: (part) => <StockBadge part={part} compact />,
      // A part without stock tracking has no sort value, which keeps it apart from a tracked part
      // with 0 available.
      sort: (part) => (part.trackStock ? availableQty(part) : undefined),
      minWidth: 132,
    },
    seesCosts && {
      key: 'buy',
      title: partFields.buyPrice,
      value: ({ buyPrice }) => <MoneyText amount={buyPrice} />,
      sort: ({ buyPrice }) => buyPrice,
      align: 'end',
      minWidth: 112,
      desktopOnly: true,
    },
    {
      key: 'sell',
      title: partFields.sellPrice,
      value: (part) => <SellPrice part={part} />,
      // The 0 saved for an open price is not a real price, so it is not used for sorting.
      sort: (part) => (part.priceMode === 'open' ? undefined : part.sellPrice),
      align: 'end',
      minWidth: 112,
    },
    seesCosts && {
      key: 'margin',
      title: partFields.margin,
      value: (part) => <Margin part={part} />,
      sort: marginOf,
      align: 'end',
      desktopOnly: true,
    },
    {
      key: 'location',
      title: partFields.location,
      minWidth: 104,
      value: locationOf,
      sort: (part) => locationOf(part)?.toLowerCase(),
      desktopOnly: true,
    },
    {
      key: 'barcode',
      title: partFields.barcode,
      value: ({ barcode }) => barcode && <bdi dir="ltr">{barcode}</bdi>,
      sort: ({ barcode }) => barcode,
      minWidth: 120,
      desktopOnly: true,
    },
    {
      key: 'compatible',
      title: partFields.compatible,
      // An empty list joins to an empty string, which the fallback replaces with the label for
      // universal parts.
      value: ({ compatibleModels }) =>
        compatibleModels.map(compatibleModelLabel).join(', ') || universal[language],
      share: 2,
      desktopOnly: true,
    },
    {
      key: 'supplier',
      title: partFields.supplier,
      value: ({ supplierName }) => supplierName,
      sort: ({ supplierName }) => supplierName?.toLowerCase(),
      desktopOnly: true,
    },
    menuColumn,
  ];
  return columns.filter((column) => column !== false);
}

/**
 * Serves both the sort key and the cell, so the order always matches the figure shown. A part
 * bought at 100,000 and sold at 125,000 gives 2500, and an open price gives no margin.
 */
function marginOf({ priceMode, buyPrice, sellPrice }: PartSummary): number | undefined {
  return priceMode === 'open' ? undefined : partMarginBp(buyPrice, sellPrice);
}

function PictureAndName({ part }: { part: PartSummary }) {
  return (
    <span className={styles.name}>
      <PartPhoto id={part.photoAttachmentId} size={32} />
      <PartName part={part} />
    </span>
  );
}

function Margin({ part }: { part: PartSummary }) {
  const format = useFormats();
  const margin = marginOf(part);
  // Compares with undefined, because a margin of 0 is a real figure and must appear as a
  // percentage, not as a dash.
  return orDash(margin !== undefined && format.percent(margin, { decimals: 1 }));
}
