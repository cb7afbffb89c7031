import { type PointerEvent, useEffectEvent, useId, useLayoutEffect, useRef } from 'react';
import { useText } from '#core/l10n/language.ts';
import { clear } from '#core/l10n/messages.ts';
import { IntentButton } from '../actions/intent-button.tsx';
import { FieldLabel } from '../fields/field-label.tsx';
import { FieldMessage } from '../fields/field-message.tsx';
import { useMeasuredWidth } from '../layout/use-measured-width.ts';
import { drawSignature, type Point, type Signature } from './signature.ts';
import styles from './signature-field.module.css';

interface SignatureFieldProps {
  label: string;
  /** The name of the pad for screen readers. */
  padLabel: string;
  clearLabel?: string;
  value: Signature;
  onChange: (signature: Signature) => void;
  required?: boolean;
  error?: string | undefined;
  testId?: string;
}

/**
 * A pad for a signature. `signaturePng` turns it into a picture.
 *
 *     <SignatureField {...form.field('signature')} label={t(texts.signature)} padLabel={t(texts.signHere)} />
 */
export function SignatureField(props: SignatureFieldProps) {
  const { label, padLabel, clearLabel, value, onChange, required, error, testId } = props;
  const t = useText();
  const id = useId();
  const [measure, width] = useMeasuredWidth();
  const pad = useRef<HTMLCanvasElement>(null);
  // The line in progress. It is drawn directly, without waiting for the form to be drawn.
  const line = useRef<{ pointer: number; points: Point[] }>(undefined);

  function paint() {
    const canvas = pad.current!;
    const density = window.devicePixelRatio;
    // Setting the size also clears the canvas.
    canvas.width = canvas.clientWidth * density;
    canvas.height = canvas.clientHeight * density;
    const context = canvas.getContext('2d')!;
    context.scale(density, density);
    drawSignature(context, line.current ? [...value, line.current.points] : value);
  }
  const repaint = useEffectEvent(paint);
  // biome-ignore lint/correctness/useExhaustiveDependencies: they are what is painted
  useLayoutEffect(() => repaint(), [value, width]);

  function begin(event: PointerEvent) {
    if (line.current || event.button !== 0) return;
    event.currentTarget.setPointerCapture(event.pointerId);
    line.current = { pointer: event.pointerId, points: pointsOf(event) };
    paint();
  }
  function goOn(event: PointerEvent) {
    if (line.current?.pointer !== event.pointerId) return;
    line.current.points.push(...pointsOf(event));
    paint();
  }
  function end(event: PointerEvent) {
    if (line.current?.pointer !== event.pointerId) return;
    const { points } = line.current;
    line.current = undefined;
    onChange([...value, points]);
  }

  return (
    <div className={styles.field}>
      <div className={styles.header}>
        <FieldLabel text={label} required={required} />
        {value.length > 0 && (
          <IntentButton
            label={clearLabel ?? t(clear)}
            size="s"
            intent="neutral"
            variant="transparent"
            onPress={() => onChange([])}
            testId={testId && `${testId}-clear`}
          />
        )}
      </div>
      <div ref={measure}>
        <canvas
          ref={pad}
          className={styles.pad}
          role="img"
          // A form that lacks the signature leads here.
          tabIndex={-1}
          aria-label={padLabel}
          aria-invalid={error !== undefined}
          aria-describedby={error ? `${id}-message` : undefined}
          onPointerDown={begin}
          onPointerMove={goOn}
          onPointerUp={end}
          onPointerCancel={end}
          data-keep-clear
          data-testid={testId}
        />
      </div>
      <FieldMessage id={`${id}-message`} error={error} />
    </div>
  );
}

/** All positions of the pointer since the last event, so that fast strokes are smooth too. */
function pointsOf({ nativeEvent, currentTarget }: PointerEvent): Point[] {
  const { left, top } = currentTarget.getBoundingClientRect();
  const passed = nativeEvent.getCoalescedEvents?.() ?? [];
  return (passed.length > 0 ? passed : [nativeEvent]).map(({ clientX, clientY }) => ({
    x: clientX - left,
    y: clientY - top,
  }));
}
