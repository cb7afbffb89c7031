/*
 * Draws a titled group of settings and the rows for values that can only be read. The group places
 * its notes in the head of the section and its children below, and the rows are meant to be such
 * children.
 */
import type { ReactNode } from 'react';
import { useText } from '#core/l10n/language.ts';
import { FactLine } from '#core/ui/figures/fact-line.tsx';
import { Note } from '#core/ui/layout/note.tsx';
import { Section } from '#core/ui/layout/section.tsx';
import { SectionRow } from '#core/ui/layout/section-row.tsx';
import { Stack } from '#core/ui/layout/stack.tsx';
import * as texts from '../texts.ts';

interface SettingsGroupProps {
  title: string;
  description?: string;
  /** Whether changes apply at once, and only on this device. */
  instant?: boolean;
  children?: ReactNode;
  testId?: string;
}

/**
 * With neither a description nor instant, no stack is made for the notes. With both, the
 * description comes first.
 */
export function SettingsGroup({ title, description, instant, children, testId }: SettingsGroupProps) {
  const t = useText();
  return (
    <Section
      title={title}
      facts={
        (description || instant) && (
          <Stack gap={1}>
            {description && <Note>{description}</Note>}
            {instant && <Note testId="settings-instant">{t(texts.instant)}</Note>}
          </Stack>
        )
      }
      testId={testId}
    >
      {children}
    </Section>
  );
}

interface SettingsValueProps {
  label: string;
  /**
   * Null, undefined and an empty text all show as not set, because the row falls back with || and
   * not with ??.
   */
  value: string | null | undefined;
  hint?: string;
}

/** A setting that cannot be changed here. */
export function SettingsValue({ label, value, hint }: SettingsValueProps) {
  const t = useText();
  return (
    <SectionRow
      label={label}
      detail={hint}
      end={
        <strong>
          <FactLine>{value || t(texts.notSet)}</FactLine>
        </strong>
      }
    />
  );
}
