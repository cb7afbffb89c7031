import type { ReactNode } from 'react';
import { useText } from '#core/l10n/language.ts';
import { retry } from '#core/l10n/messages.ts';
import type { LiveProvider } from '#core/providers/index.ts';
import { useContainer, useWatch } from '#core/providers/react.tsx';
import { IntentButton } from '#core/ui/actions/intent-button.tsx';
import { Note } from '#core/ui/layout/note.tsx';
import { Section } from '#core/ui/layout/section.tsx';
import { Stack } from '#core/ui/layout/stack.tsx';
import { loadFailed } from './texts.ts';

interface FigureSectionProps<T> {
  title: string;
  /** Nothing for who may not see it: then there is no section. */
  figure: LiveProvider<T | undefined>;
  children: (value: T) => ReactNode;
  testId?: string;
}

/**
 * A figure of the dashboard under its title. One that cannot be read says so and can be tried again; the others stay.
 *
 *     <FigureSection title={t(texts.unpaid)} figure={unpaidProvider}>{(unpaid) => <Totals … />}</FigureSection>
 */
export function FigureSection<T>({ title, figure, children, testId }: FigureSectionProps<T>) {
  const { status, data } = useWatch(figure);
  if (status === 'data' && data === undefined) return null;
  return (
    <Section title={title} testId={testId}>
      {status === 'error' && <FigureFailed figure={figure} />}
      {data !== undefined && children(data)}
    </Section>
  );
}

export function FigureFailed({ figure }: { figure: LiveProvider<unknown> }) {
  const t = useText();
  const container = useContainer();
  return (
    <Stack align="start" testId="dashboard-load-error">
      <Note tone="danger" size="m">
        {t(loadFailed)}
      </Note>
      <IntentButton label={t(retry)} variant="outline" size="m" onPress={() => container.refresh(figure)} />
    </Stack>
  );
}
