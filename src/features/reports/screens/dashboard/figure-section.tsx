import type { ReactNode } from 'react';
import { useText } from '#core/l10n/language.ts';
import { retry } from '#core/l10n/messages.ts';
import type { LiveProvider } from '#core/providers/index.ts';
import { useContainer, useWatch } from '#core/providers/react.tsx';
import { IntentButton } from '#core/ui/actions/intent-button.tsx';
import { OnceComplete } from '#core/ui/feedback/unless-arriving.tsx';
import { Note } from '#core/ui/layout/note.tsx';
import { Section } from '#core/ui/layout/section.tsx';
import { Stack } from '#core/ui/layout/stack.tsx';
import { loadFailed } from './texts.ts';

interface FigureSectionProps<T> {
  title: string;
  /** Undefined if the member may not see the figure. The section is then hidden. */
  figure: LiveProvider<T | undefined>;
  /** For what the whole shop shares, such as parts: every device has all of it. */
  isShared?: boolean;
  children: (value: T) => ReactNode;
  testId?: string;
}

/**
 * A section of the dashboard with one figure. If it cannot be read, it shows an error with a button to try again, and
 * the other sections are not affected.
 *
 *     <FigureSection title={t(texts.unpaid)} figure={unpaidProvider}>{(unpaid) => <Totals … />}</FigureSection>
 */
export function FigureSection<T>({
  title,
  figure,
  isShared = false,
  children,
  testId,
}: FigureSectionProps<T>) {
  const { status, data } = useWatch(figure);
  if (status === 'data' && data === undefined) return null;
  return (
    <Section title={title} testId={testId}>
      {status === 'error' && <FigureFailed figure={figure} />}
      {data !== undefined &&
        (isShared ? children(data) : <OnceComplete compact>{children(data)}</OnceComplete>)}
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
