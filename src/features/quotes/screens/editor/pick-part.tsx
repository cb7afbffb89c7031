/*
 * Opens a modal in which a part is searched and picked, and hands the choice back as a promise.
 * `pickPart` shows `PartPicker`, whose `close` settles that promise with a part. A part can arrive
 * there in three ways: pressing a row, submitting a search with a single match, or making a new
 * part when nothing was found. Prices in the rows depend on the tier passed in, while the part
 * itself is returned without a price being chosen.
 */
import { useState } from 'react';
import { partPriceModes } from '#core/codes/parts.ts';
import type { PriceTier } from '#core/codes/sales.ts';
import { isolate, joinFacts } from '#core/l10n/isolate.ts';
import { useText } from '#core/l10n/language.ts';
import { search as searchLabel } from '#core/l10n/messages.ts';
import { useFormats } from '#core/l10n/use-formats.ts';
import { shopCurrencyProvider } from '#core/money/currency.ts';
import type { Container } from '#core/providers/index.ts';
import { useContainer, useWatch } from '#core/providers/react.tsx';
import { SearchField } from '#core/ui/fields/search-field.tsx';
import { MoneyText } from '#core/ui/figures/money-text.tsx';
import { Note } from '#core/ui/layout/note.tsx';
import { SectionRow } from '#core/ui/layout/section-row.tsx';
import { Stack } from '#core/ui/layout/stack.tsx';
import { Rest } from '#core/ui/list/rest.tsx';
import { RowsFound } from '#core/ui/list/rows-found.tsx';
import { usePortion } from '#core/ui/list/use-portion.ts';
import { ModalScaffold } from '#core/ui/modal/modal-scaffold.tsx';
import { useClose } from '#core/ui/modal/modal-scope.ts';
import { showModal } from '#core/ui/modal/show-modal.ts';
import { availableQty, type PartSummary, partMatchesProvider } from '#features/parts/data/index.ts';
import { NoPartFound } from '#features/parts/index.ts';
import { quotedPrice } from '#features/sales/data/index.ts';
import * as texts from './texts.ts';

/** Lets a member pick a part, with prices in this tier. Undefined if none was picked. */
export function pickPart(container: Container, tier: PriceTier): Promise<PartSummary | undefined> {
  return showModal<PartSummary>(container, <PartPicker tier={tier} />, {
    size: 's',
    fullScreenOnPhone: true,
  });
}

function PartPicker({ tier }: { tier: PriceTier }) {
  const t = useText();
  const container = useContainer();
  const close = useClose<PartSummary>();
  const [search, setSearch] = useState('');
  // Each change of `search` leads to another provider, so the rows follow the typed text. They
  // start at 50, and `Rest` deals with those beyond the portion.
  const found = usePortion(50, (limit) => partMatchesProvider({ search, limit }));

  /** Enter or a scanned code picks the part if only one matches. */
  async function takeOnly(text: string) {
    // Searches with the submitted text, not with the `search` state, which may still hold the
    // previous value when a scan submits at once.
    const { rows, count } = await container.load(partMatchesProvider({ search: text, limit: 1 }));
    // `rows.length` could not tell one match from several, as the limit caps it at 1. With three
    // matches `count` is 3 and the picker stays open for a choice by hand.
    if (count === 1) close(rows[0]);
  }

  return (
    <ModalScaffold title={t(texts.stockPart)}>
      <Stack>
        <SearchField
          label={t(searchLabel)}
          value={search}
          onSearch={setSearch}
          onSubmit={takeOnly}
          canScan
          fillsForm
          testId="quote-part-search"
        />
        <RowsFound count={search ? found.count : undefined} />
        {found.count === 0 && <NoPartFound searched={search} onMade={close} testId="quote-part-none" />}
        <div>
          {found.data?.map((part) => (
            <PartRow key={part.id} part={part} tier={tier} onPress={() => close(part)} />
          ))}
          <Rest of={found} />
        </div>
      </Stack>
    </ModalScaffold>
  );
}

function PartRow({ part, tier, onPress }: { part: PartSummary; tier: PriceTier; onPress: () => void }) {
  const t = useText();
  const format = useFormats();
  const available = availableQty(part);
  // Null means that the part has no fixed price in this tier; the row then shows the label for an
  // open price instead of an amount.
  const price = quotedPrice(part, tier, useWatch(shopCurrencyProvider));
  const stock = part.trackStock
    ? t(texts.inStock, { quantity: format.quantity(available) })
    : t(texts.stockNotTracked);
  // The SKU is isolated so that its characters keep their order inside right-to-left text such as
  // Arabic. A part without one shows just its stock.
  const facts = joinFacts([part.sku && isolate(part.sku), stock]);
  // Zero, a negative quantity and a fraction such as 0.5 all count as gone, but only if stock is
  // tracked. This changes the tone of the row and nothing else: the part can still be picked.
  const isGone = part.trackStock && available < 1;
  return (
    <SectionRow
      label={part.name}
      detail={isGone ? <Note tone="danger">{facts}</Note> : facts}
      end={price === null ? t(partPriceModes.labels.open) : <MoneyText amount={price} />}
      onPress={onPress}
      testId={`quote-part-${part.id}`}
    />
  );
}
