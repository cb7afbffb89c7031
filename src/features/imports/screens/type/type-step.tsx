/*
 * Renders the step in which the user picks what to import: a row for each import type, and above
 * them a shortcut to the last import if there is one. It keeps no state of its own, as the work
 * and its actions come from `useImport` through the `wizard` prop. Pressing a type hands it to
 * `choose`, which only records it, while pressing the shortcut hands the job to `open`, which asks
 * the server for it anew.
 */
import {
  mdiAccountGroupOutline,
  mdiCashClock,
  mdiHistory,
  mdiPackageVariantClosed,
  mdiTruckOutline,
  mdiWrenchOutline,
} from '@mdi/js';
import { type ImportType, importTypes } from '#core/codes/imports.ts';
import { joinFacts } from '#core/l10n/isolate.ts';
import { useText } from '#core/l10n/language.ts';
import { useFormats } from '#core/l10n/use-formats.ts';
import { Icon } from '#core/ui/icon.tsx';
import { Section } from '#core/ui/layout/section.tsx';
import { SectionRow } from '#core/ui/layout/section-row.tsx';
import type { ImportJob } from '../../data/import-job.ts';
import { undoableUntil } from '../../data/import-work.ts';
import * as texts from '../../texts.ts';
import type { ImportInUse } from '../use-import.ts';

/**
 * As a full Record, this fails to compile when an import type is added without an icon.
 */
const icons: Readonly<Record<ImportType, string>> = {
  customers: mdiAccountGroupOutline,
  parts: mdiPackageVariantClosed,
  open_cases: mdiWrenchOutline,
  suppliers: mdiTruckOutline,
  labor_prices: mdiCashClock,
};

/** Chooses what to import. Also leads to the last import, which can still be undone. */
export function TypeStep({ wizard: { choose, open, last } }: { wizard: ImportInUse }) {
  const t = useText();
  return (
    <>
      {last && <LastImport job={last} onOpen={() => open(last)} />}
      <Section>
        {importTypes.all.map((type) => (
          <SectionRow
            key={type}
            start={<Icon path={icons[type]} />}
            label={t(importTypes.labels[type])}
            detail={t(texts.typeHints[type])}
            onPress={() => choose(type)}
            testId={`import-type-${type}`}
          />
        ))}
      </Section>
    </>
  );
}

function LastImport({ job, onOpen }: { job: ImportJob; onOpen: () => void }) {
  const t = useText();
  const format = useFormats();
  // Undefined leaves the undo sentence out. A job without `finishedAt` likewise passes `false`
  // instead of a date.
  const until = undoableUntil(job);
  return (
    <Section>
      <SectionRow
        start={<Icon path={mdiHistory} />}
        label={t(texts.lastImport)}
        detail={joinFacts([
          t(importTypes.labels[job.type]),
          job.finishedAt !== undefined && format.dateTime(job.finishedAt),
          until !== undefined && t(texts.undoWindow, { date: format.date(until) }),
        ])}
        onPress={onOpen}
        testId="import-last"
      />
    </Section>
  );
}
