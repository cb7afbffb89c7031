/*
 * Shows one record that came from the server but could not be stored, with the kind of change, the
 * time of the last attempt and the technical reason. The only action hides the record through the
 * app database, which is read from the container when the button is pressed.
 */
import { mdiCloudOffOutline } from '@mdi/js';
import { appDatabaseProvider } from '#core/db/app-database.ts';
import { isolate, joinFacts } from '#core/l10n/isolate.ts';
import { useText } from '#core/l10n/language.ts';
import { hide } from '#core/l10n/messages.ts';
import { useFormats } from '#core/l10n/use-formats.ts';
import { useContainer } from '#core/providers/react.tsx';
import { IntentButton } from '#core/ui/actions/intent-button.tsx';
import { hideUnsavedRecord, type UnsavedRecord } from '../../data/unsaved-records.ts';
import { changeNames, recordNames } from '../../texts.ts';
import { IssueCard } from './issue-card.tsx';
import * as texts from './texts.ts';

/** A record from the server that this device could not store. */
export function UnsavedRecordCard({ record }: { record: UnsavedRecord }) {
  const t = useText();
  const format = useFormats();
  const container = useContainer();
  const { entity, kind, lastSeenAt, reason } = record;
  // Undefined for a table without a word in recordNames. The title then shows the table's own
  // name.
  const name = recordNames[entity];
  // Every kind except 'tombstone' is called an edit, even if the record is new to this device.
  const change = t(kind === 'tombstone' ? changeNames.delete : changeNames.update);
  // Isolated so that the date keeps its own reading direction inside Arabic text.
  const time = isolate(format.dateTime(lastSeenAt));
  return (
    <IssueCard
      icon={mdiCloudOffOutline}
      title={name ? t(name) : entity}
      badge={t(texts.badges.unsaved)}
      actions={
        <IntentButton
          label={t(hide)}
          intent="neutral"
          variant="outline"
          size="m"
          onPress={() => hideUnsavedRecord(container.read(appDatabaseProvider), record)}
        />
      }
    >
      <p>{t(texts.notSavedHere)}</p>
      <p>{joinFacts([change, t(texts.lastAttempt, { time })])}</p>
      <p dir="ltr">{reason}</p>
    </IssueCard>
  );
}
