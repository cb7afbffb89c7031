import { type ReactNode, useEffect, useRef, useState } from 'react';
import { Kept } from '#core/providers/react.tsx';
import { useFormFactor } from '../layout/form-factor.ts';
import { Section } from '../layout/section.tsx';
import hidden from '../visually-hidden.module.css';
import type { AnyForm } from './any-form.ts';
import styles from './form-steps.module.css';
import { StepBar } from './step-bar.tsx';

/** A part of a form that has a page of its own on a phone. */
export interface FormStep {
  readonly title: string;
  readonly content: ReactNode;
  /** Whether the user may continue to the next step. It shows the problems itself. */
  readonly isDone?: () => boolean;
}

/** The present step on a phone, and functions to change it. */
export function useFormSteps(steps: readonly FormStep[] = []) {
  const inSteps = useFormFactor() === 'phone' && steps.length > 0;
  const [current, show] = useState(0);
  return {
    shown: inSteps ? { steps, current } : undefined,
    back: inSteps && current > 0 ? () => show(current - 1) : undefined,
    next:
      inSteps && current < steps.length - 1
        ? () => (steps[current]?.isDone?.() ?? true) && show(current + 1)
        : undefined,
    show,
    showStepOf(field: HTMLElement): boolean {
      const step = Number(field.closest<HTMLElement>('[data-step]')?.dataset.step ?? current);
      show(step);
      return step !== current;
    },
  };
}

interface ShownSteps {
  steps: readonly FormStep[];
  current: number;
  /** The beginning of the test ids. */
  name: string;
}

interface FormStepsProps extends ShownSteps {
  form: AnyForm;
}

/**
 * Shows one step at a time. The others are hidden and keep their state. Normally they are only drawn when there is time, so
 * that typing and saving are not delayed. With something to correct they are drawn with the rest, which is how it is found.
 */
export function FormSteps({ steps, current, name, form }: FormStepsProps) {
  const top = useRef<HTMLDivElement>(null);
  const { problems } = form.messages();
  const last = useRef<number>(undefined);
  useEffect(() => {
    // Whoever comes back to the page goes on where they were.
    if (current === last.current) return;
    // Each step begins at its top, also for the Tab key and for whoever hears its title.
    top.current?.scrollIntoView();
    if (last.current !== undefined) top.current?.focus({ preventScroll: true });
    last.current = current;
  }, [current]);
  const { title } = steps[current]!;
  return (
    <section ref={top} tabIndex={-1} aria-label={title} className={styles.steps}>
      <h2 className={hidden.hidden}>{title}</h2>
      {steps.map(({ title, content }, index) => (
        <Kept key={title} shown={index === current || problems > 0}>
          <div data-step={index} hidden={index !== current} data-testid={`${name}-step-${index}`}>
            {content}
          </div>
        </Kept>
      ))}
    </section>
  );
}

/** All steps below each other, each with its title, on wide screens. */
export function AllSteps({ steps }: { steps: readonly FormStep[] }) {
  return steps.map(({ title, content }) => (
    <Section key={title} title={title}>
      {content}
    </Section>
  ));
}

interface StepTabsProps extends ShownSteps {
  onSelected: (step: number) => void;
}

/** The steps with number and name. Any of them can be opened at any time. */
export function StepTabs({ steps, current, name, onSelected }: StepTabsProps) {
  const named = steps.map(({ title }, index) => ({ label: title, testId: `${name}-step-tab-${index}` }));
  return <StepBar steps={named} current={current} onSelected={onSelected} />;
}
