/*
 * Defines the table of parts for an export: each column pairs a translated title with a function
 * that reads its value from one part. Members who may not see costs get a table without the buying
 * price column, not one with blank cells.
 */
import type { ExportColumn, ExportTable } from '#core/export/export-table.ts';
import { partFields, universal } from '../../texts.ts';
import { compatibleModelLabel } from './compatible-models.ts';
import { locationOf, type PartSummary } from './part-summary.ts';

/** The exported columns of a part. Costs are included only for members who may see them. */
export function partExport(seesCosts: boolean): ExportTable<PartSummary> {
  const columns: readonly (ExportColumn<PartSummary> | false)[] = [
    { title: partFields.sku, value: ({ sku }) => sku },
    { title: partFields.name, value: ({ name }) => name },
    { title: partFields.category, value: ({ category }, t) => category && t(category) },
    { title: partFields.barcode, value: ({ barcode }) => barcode },
    {
      title: partFields.compatible,
      // With no models the joined text is empty, so the translated `universal` is shown instead.
      value: ({ compatibleModels }, t) =>
        compatibleModels.map(compatibleModelLabel).join(', ') || t(universal),
    },
    { title: partFields.supplier, value: ({ supplierName }) => supplierName },
    {
      title: partFields.stock,
      type: 'integer',
      value: ({ trackStock, qtyCache }) => (trackStock ? qtyCache : undefined),
    },
    seesCosts && { title: partFields.buyPrice, type: 'money', value: ({ buyPrice }) => buyPrice },
    {
      title: partFields.sellPrice,
      type: 'money',
      // An open price is sent to the server as 0, so the cell stays empty rather than showing 0 as
      // a price.
      value: ({ priceMode, sellPrice }) => (priceMode === 'open' ? undefined : sellPrice),
    },
    { title: partFields.location, value: locationOf },
    { title: partFields.active, type: 'boolean', value: ({ isActive }) => isActive },
  ];
  // Drops the `false` that stands in for the buying price column when costs are hidden.
  return { name: 'pieces', columns: columns.filter((column) => column !== false) };
}
