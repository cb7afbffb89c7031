/*
 * Shows the editable lines of one list and adds new ones to it, either from the parts catalogue or
 * as a free line. The component keeps no lines itself: they come in through `lines`, and each new
 * one goes out through `onAdd`, so the caller's form owns them. Both buttons end in `add`, which
 * needs the parent to render the new line before it can move the focus.
 */
import { mdiPackageVariantClosedPlus, mdiPlus } from '@mdi/js';
import { useRef } from 'react';
import { flushSync } from 'react-dom';
import type { PriceTier } from '#core/codes/sales.ts';
import { useText } from '#core/l10n/language.ts';
import { shopCurrencyProvider } from '#core/money/currency.ts';
import { useContainer, useWatch } from '#core/providers/react.tsx';
import { isArrivingProvider } from '#core/sync/arriving.ts';
import { IntentButton } from '#core/ui/actions/intent-button.tsx';
import type { FormLine } from '#core/ui/form/form-fields.ts';
import { Row, Stack } from '#core/ui/layout/stack.tsx';
import { costMethodSetting, unitCostOf } from '#features/parts/data/index.ts';
import { freeLine, partLine, type QuoteLineDraft } from '../../data/draft/quote-draft.ts';
import { LineFields } from './line-fields.tsx';
import styles from './lines-fields.module.css';
import { pickPart } from './pick-part.tsx';
import * as texts from './texts.ts';

interface LinesFieldsProps {
  lines: readonly FormLine<QuoteLineDraft>[];
  onAdd: (line: QuoteLineDraft) => void;
  /** The price tier at which parts are added. */
  priceTier: PriceTier;
  /** Begins the test id of each control. */
  keyPrefix: string;
}

/** The lines of a device or of the quote itself, with buttons to add parts and other articles. */
export function LinesFields({ lines, onAdd, priceTier, keyPrefix }: LinesFieldsProps) {
  const t = useText();
  const container = useContainer();
  // While the watched value is still undefined, this counts as true; only a definite false turns
  // it off.
  const mayArrive = useWatch(isArrivingProvider) !== false;
  const rows = useRef<HTMLDivElement>(null);

  /** Adds a line and moves the focus to its first required field. */
  function add(line: QuoteLineDraft) {
    // React would otherwise batch the update and render later. The new row, and for a first line
    // the whole container behind `rows`, must exist before the next statement looks for it.
    flushSync(() => onAdd(line));
    // Relies on `onAdd` appending at the end, since the last row is taken as the new one. If that
    // row has no required input, the focus stays where it was.
    rows.current?.lastElementChild?.querySelector<HTMLInputElement>('input[aria-required=true]')?.focus();
  }

  async function addPart() {
    const part = await pickPart(container, priceTier);
    // Closing the picker without a choice gives undefined, and the quote stays as it is.
    if (!part) return;
    // The cost method is read after the pick, so a setting changed while the picker was open still
    // counts.
    const unitCost = unitCostOf(part, container.read(costMethodSetting), mayArrive);
    add(partLine(part, priceTier, container.read(shopCurrencyProvider), unitCost));
  }

  return (
    <Stack>
      {lines.length > 0 && (
        <div ref={rows} className={styles.lines}>
          {lines.map((line) => (
            <LineFields key={line.key} line={line} testId={`${keyPrefix}-${line.key}`} />
          ))}
        </div>
      )}
      <Row>
        <IntentButton
          label={t(texts.stockPart)}
          icon={mdiPackageVariantClosedPlus}
          variant="outline"
          size="m"
          onPress={addPart}
          testId={`${keyPrefix}-add-part`}
        />
        <IntentButton
          label={t(texts.freeLine)}
          icon={mdiPlus}
          variant="outline"
          size="m"
          onPress={() => add(freeLine(priceTier))}
          testId={`${keyPrefix}-add-free`}
        />
      </Row>
    </Stack>
  );
}
