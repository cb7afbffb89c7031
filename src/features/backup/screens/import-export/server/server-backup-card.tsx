/*
 * Starts a full backup on the server and lists the backups there are. The list comes from
 * serverBackupsProvider, which useExportNews keeps refreshing while a listed job is under way and
 * which the form refreshes after a request. The job returned by a request is kept in started and
 * merged with that list, so it shows before the refresh brings it in. As long as one of the merged
 * jobs is under way, the form takes no further request.
 */
import { mdiArchiveArrowDownOutline } from '@mdi/js';
import { useState } from 'react';
import { explained } from '#core/api/explained.ts';
import { textLimits } from '#core/data/text-limits.ts';
import { type ExportJob, exportsApiProvider } from '#core/export/exports-api.ts';
import { useText } from '#core/l10n/language.ts';
import { useContainer } from '#core/providers/react.tsx';
import { IntentButton } from '#core/ui/actions/intent-button.tsx';
import { Banner } from '#core/ui/feedback/banner.tsx';
import { PasswordField } from '#core/ui/fields/password-field.tsx';
import { Switch } from '#core/ui/fields/switch.tsx';
import { Form } from '#core/ui/form/form.tsx';
import { FormMessage } from '#core/ui/form/form-message.tsx';
import { useForm } from '#core/ui/form/use-form.ts';
import { Note } from '#core/ui/layout/note.tsx';
import { Section } from '#core/ui/layout/section.tsx';
import { Row, Stack } from '#core/ui/layout/stack.tsx';
import { FromServer } from '../../../components/from-server.tsx';
import { isUnderWay, serverBackupsProvider } from '../../../data/server-exports.ts';
import { ownerOnly } from '../../../texts.ts';
import { ExportJobList } from './export-job-list.tsx';
import * as texts from './texts.ts';
import { useExportNews } from './use-export-news.ts';

/** Makes a backup of the whole shop on the server. */
export function ServerBackupCard() {
  const t = useText();
  useExportNews(serverBackupsProvider);
  return (
    <Section
      title={t(texts.fullBackup)}
      facts={<Note size="m">{t(texts.fullBackupExplained)}</Note>}
      testId="server-backup"
    >
      <FromServer
        of={serverBackupsProvider}
        offline={texts.serverNeeded}
        failed={texts.listNotLoaded}
        testIds={{
          loading: 'server-backup-loading',
          failed: 'server-export-load-failed',
          retry: 'server-export-retry',
        }}
      >
        {(backups) => <Backups listed={backups} />}
      </FromServer>
    </Section>
  );
}

function Backups({ listed }: { listed: readonly ExportJob[] }) {
  const t = useText();
  const { form, started } = useBackupForm();
  const isListed = listed.some(({ id }) => id === started?.id);
  // The job just started goes first until the list has it. With started 8 and a list of 7, the
  // rows are 8 and 7; once the list holds 8 itself it is used alone, so no row appears twice and
  // the status shown is the list's.
  const backups = started && !isListed ? [started, ...listed] : listed;
  // Blocks both ways of sending: Enter through savesOnEnter, and the button, which then gets no
  // onPress.
  const isBusy = backups.some(isUnderWay);
  return (
    <Stack gap={4}>
      {isBusy && <Banner message={t(texts.backupUnderWay)} testId="server-backup-running" />}
      <Form form={form} savesOnEnter={!isBusy}>
        <Stack>
          <Switch
            {...form.box('includePhotos')}
            label={t(texts.includePhotos)}
            testId="server-backup-photos"
          />
          <PasswordField
            {...form.secret('password')}
            label={t(texts.optionalPassword)}
            helper={t(texts.passwordExplained)}
            isNew
            maxLength={textLimits.backup.password}
            testId="server-backup-password"
          />
          <FormMessage form={form} testId="server-backup-message" />
          <Row>
            <IntentButton
              label={t(texts.startBackup)}
              icon={mdiArchiveArrowDownOutline}
              loading={form.busy}
              {...(!isBusy && { onPress: form.submit })}
              testId="server-backup-request"
            />
          </Row>
        </Stack>
      </Form>
      {backups.length === 0 ? (
        <Note size="m">{t(texts.noBackup)}</Note>
      ) : (
        <ExportJobList
          jobs={backups}
          title={() => t(texts.zipBackup)}
          fileName={({ id }) => `tolvan-ix-sauvegarde-${id}.zip`}
        />
      )}
    </Stack>
  );
}

function useBackupForm() {
  const container = useContainer();
  const [started, setStarted] = useState<ExportJob>();
  // Lives outside the form because it feeds the form's starting values: the choice survives the
  // discard after a backup, while the password does not.
  const [includePhotos, setIncludePhotos] = useState(true);
  const form = useForm(
    { includePhotos, password: '' },
    {
      // The password is optional, so an empty one passes. One of 7 characters is refused and one
      // of 8 passes.
      check: ({ password }) => ({
        password: password && password.length < 8 ? texts.passwordTooShort : undefined,
      }),
      save: (request) =>
        explained(container.read(exportsApiProvider).requestBackup(request), {
          offline: texts.serverNeeded,
          rateLimited: texts.tooManyRequests,
          ownerOnly,
          other: texts.backupNotStarted,
          // If only the answer got lost, the new backup is in the list.
        }).finally(() => container.refresh(serverBackupsProvider)),
      failed: texts.backupNotStarted,
      // The photo choice has to be read from form.values before discard, which drops what was
      // entered. form can be used here because done is called later, when the constant already has
      // its value.
      done(backup) {
        setStarted(backup);
        setIncludePhotos(form.values.includePhotos);
        form.discard();
      },
    },
  );
  return { form, started };
}
