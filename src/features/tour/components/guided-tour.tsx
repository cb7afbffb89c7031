import { type KeyboardEvent, useId, useLayoutEffect, useRef, useState } from 'react';
import { useText } from '#core/l10n/language.ts';
import { next } from '#core/l10n/messages.ts';
import { useBack } from '#core/navigation/navigator.ts';
import { IntentButton } from '#core/ui/actions/intent-button.tsx';
import { textScale } from '#core/ui/layout/text-size.ts';
import { type TourStep, tourSteps } from '#core/ui/tour-target.ts';
import { type Area, bubblePlace, spotlight } from '../data/bubble-place.ts';
import * as texts from '../texts.ts';
import styles from './guided-tour.module.css';
import { targetOf, useTargetArea } from './use-target-area.ts';

interface GuidedTourProps {
  /** Whether another page is open. The tour continues afterwards. */
  paused: boolean;
  /** Called when the tour is finished or closed. */
  onEnd: () => void;
}

/** Points at the parts of the shell that this member has, one after another. */
export function GuidedTour({ paused, onEnd }: GuidedTourProps) {
  const [steps] = useState(() => tourSteps.filter(targetOf));
  const [index, setIndex] = useState(0);
  const step = steps[index];
  const goOn = () => (index + 1 < steps.length ? setIndex(index + 1) : onEnd());
  if (!step || paused) return null;
  return <Stop steps={steps} step={step} onNext={goOn} onEnd={onEnd} />;
}

interface StopProps {
  steps: readonly TourStep[];
  step: TourStep;
  onNext: () => void;
  onEnd: () => void;
}

function Stop(props: StopProps) {
  const area = useTargetArea(props.step, props.onNext);
  return area && <TourBubbleFrame {...props} area={area} />;
}

/** Darkens everything except the explained element and the bubble beside it. */
function TourBubbleFrame({ area, steps, step, onNext, onEnd }: StopProps & { area: Area }) {
  const t = useText();
  const message = useId();
  const layer = useRef<HTMLDialogElement>(null);
  const bubble = useRef<HTMLDivElement>(null);
  useLayoutEffect(() => {
    const dialog = layer.current;
    dialog?.showModal();
    bubble.current?.focus();
    // Returns the focus to the element that had it.
    return () => dialog?.close();
  }, []);
  useBack(onEnd);

  const light = spotlight(area);
  const { left, width, side, edge } = bubblePlace(
    light,
    { width: innerWidth, height: innerHeight },
    textScale(),
  );
  const position = steps.indexOf(step) + 1;
  const isLast = position === steps.length;
  return (
    <dialog
      ref={layer}
      className={styles.layer}
      aria-labelledby={message}
      // Closes the tour with the Escape key.
      onCancel={onEnd}
      // Keeps the focus in the bubble when the user taps beside it.
      onMouseDown={(event) => event.preventDefault()}
      onKeyDown={stayInside}
    >
      <div className={styles.light} style={{ ...light }} data-testid="tour-light" />
      <div
        ref={bubble}
        tabIndex={-1}
        className={side === 'above' ? `${styles.bubble} ${styles.above}` : styles.bubble}
        style={{ left, width, top: edge }}
        data-testid="tour-bubble"
      >
        <p id={message} aria-live="polite" data-testid={`tour-step-${step}`}>
          {t(texts.messages[step])}
        </p>
        <div
          className={styles.dots}
          role="img"
          aria-label={t(texts.position, { n: position, m: steps.length })}
        >
          {steps.map((one) => (
            <span key={one} className={one === step ? styles.current : undefined} />
          ))}
        </div>
        <div className={styles.actions}>
          {!isLast && (
            <IntentButton label={t(texts.skip)} variant="transparent" onPress={onEnd} testId="tour-skip" />
          )}
          <IntentButton label={t(isLast ? texts.done : next)} onPress={onNext} testId="tour-next" />
        </div>
      </div>
    </dialog>
  );
}

/** Moves the focus from the last button to the first one. Browsers would leave the page instead. */
function stayInside(event: KeyboardEvent<HTMLElement>): void {
  if (event.key !== 'Tab') return;
  const buttons = [...event.currentTarget.querySelectorAll('button')];
  if (event.shiftKey) buttons.reverse();
  const isFirst = !buttons.slice(0, -1).includes(document.activeElement as HTMLButtonElement);
  if (!isFirst) return;
  event.preventDefault();
  buttons[0]?.focus();
}
