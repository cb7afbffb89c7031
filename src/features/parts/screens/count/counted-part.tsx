import { mdiMinus, mdiPlus } from '@mdi/js';
import { useEffect, useRef, useState } from 'react';
import { inOwnDirection } from '#core/l10n/isolate.ts';
import { useText } from '#core/l10n/language.ts';
import { useFormats } from '#core/l10n/use-formats.ts';
import type { TypedNumber } from '#core/money/typed-number.ts';
import { useUnsavedWork } from '#core/navigation/unsaved-work.ts';
import { IntentButton } from '#core/ui/actions/intent-button.tsx';
import { QuantityField } from '#core/ui/fields/quantity-field.tsx';
import { missing, wrongQuantity } from '#core/ui/form/checks.ts';
import { useProblemText } from '#core/ui/form/use-problem-text.ts';
import { Note } from '#core/ui/layout/note.tsx';
import { Section } from '#core/ui/layout/section.tsx';
import { Row, Stack } from '#core/ui/layout/stack.tsx';
import { useDelay } from '#core/ui/timers/use-delay.ts';
import type { CountLine } from '../../data/counts/open-count.ts';
import type { Counted } from '../../data/counts/write-count.ts';
import styles from './counted-part.module.css';
import * as texts from './texts.ts';

interface CountedPartProps {
  line: CountLine;
  /** The branch whose stock is counted, if the shop has several. */
  branch: string | null | undefined;
  /** A new object each time the part is picked or counted. Then it is scrolled into view. */
  picked: object | undefined;
  /** Resolves to false if saving failed. */
  onCount: (counted: Counted) => Promise<boolean>;
}

/** The part that was counted last. Its quantity can be corrected. */
export function CountedPart({ line, branch, picked, onCount }: CountedPartProps) {
  const t = useText();
  const say = useProblemText();
  const format = useFormats();
  const { countedQty, expectedQty } = line;
  const quantity = format.quantity(expectedQty);
  /** The quantity while the cursor is in its field. */
  const [typed, setTyped] = useState<{ readonly value: TypedNumber; readonly isSaved: boolean }>();
  const [known, setKnown] = useState(countedQty);
  if (countedQty !== known) {
    setKnown(countedQty);
    // What somebody has scanned since is added to it.
    if (typed?.isSaved) setTyped(undefined);
  }
  const [isChecked, setChecked] = useState(false);
  const qty = typed ? typed.value : countedQty;
  const problem = missing(qty) ?? wrongQuantity(qty, { least: 0 });
  const box = useRef<HTMLDivElement>(null);
  useEffect(() => {
    if (picked) box.current?.scrollIntoView({ block: 'nearest' });
  }, [picked]);
  // Whoever reloads the page at once is asked first.
  const isUnsaved = typed !== undefined && !typed.isSaved && !problem && qty !== countedQty;
  useUnsavedWork(isUnsaved && { ask: async () => true });
  const button = { iconOnly: true, intent: 'neutral', variant: 'outline' } as const;

  const save = async () => {
    if (problem || (isUnsaved && !(await onCount({ total: Number(qty) })))) return;
    setTyped((latest) => (latest && latest === typed ? { ...latest, isSaved: true } : latest));
  };
  // Whoever types the last quantity and goes, or is locked out, has counted it all the same.
  const pause = useDelay(save, 400, { finishOnLeave: true });

  /** Also called when the field loses the focus, as people forget to press Enter. */
  async function take() {
    pause.cancel();
    setChecked(problem !== undefined);
    await save();
    if (!problem) setTyped(undefined);
  }

  return (
    <div ref={box}>
      <Section title={line.partName} testId="count-current">
        <Stack>
          <div>
            {line.sku && (
              <Note>
                <bdi dir="ltr">{line.sku}</bdi>
              </Note>
            )}
            {branch
              ? t(texts.expectedInBranch, { branch: inOwnDirection(branch), quantity })
              : t(texts.expected, { quantity })}
          </div>
          <Row align="start">
            <IntentButton
              {...button}
              label={t(texts.minusOne)}
              icon={mdiMinus}
              size="xl"
              {...(countedQty > 0 && { onPress: () => onCount({ more: -1 }) })}
              testId="count-minus"
            />
            <div className={styles.quantity}>
              <QuantityField
                label={t(texts.counted)}
                value={qty}
                onChange={(value) => {
                  setTyped({ value, isSaved: false });
                  pause.start();
                }}
                onEnter={take}
                onBlur={take}
                error={isChecked && problem ? say(problem) : undefined}
                signed
                inputMode="numeric"
                testId="count-qty"
              />
            </div>
            <IntentButton
              {...button}
              label={t(texts.plusOne)}
              icon={mdiPlus}
              size="xl"
              onPress={() => onCount({ more: 1 })}
              testId="count-plus"
            />
          </Row>
        </Stack>
      </Section>
    </div>
  );
}
