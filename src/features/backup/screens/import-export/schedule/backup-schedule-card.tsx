/*
 * Shows the weekly server backup and lets the user change it. The schedule is loaded first, with
 * texts for being offline and for failure, and only then is the form drawn with it as the starting
 * values. Edits stay in the form until they pass the check and are sent to the server. A
 * successful save raises a flag that, together with an unchanged form, shows the confirmation.
 */
import { mdiContentSaveOutline } from '@mdi/js';
import { useState } from 'react';
import { weekdays } from '#core/codes/weekdays.ts';
import { invalidEmail, isEmail } from '#core/data/is-email.ts';
import { textLimits } from '#core/data/text-limits.ts';
import { useText } from '#core/l10n/language.ts';
import { save } from '#core/l10n/messages.ts';
import { useNavigator } from '#core/navigation/navigator.ts';
import { useContainer } from '#core/providers/react.tsx';
import { IntentButton } from '#core/ui/actions/intent-button.tsx';
import { Banner } from '#core/ui/feedback/banner.tsx';
import { ChipField } from '#core/ui/fields/chip-field.tsx';
import { Switch } from '#core/ui/fields/switch.tsx';
import { TextField } from '#core/ui/fields/text-field.tsx';
import { Form } from '#core/ui/form/form.tsx';
import { FormMessage } from '#core/ui/form/form-message.tsx';
import { useForm } from '#core/ui/form/use-form.ts';
import { useLeaveGuard } from '#core/ui/form/use-leave-guard.ts';
import { Note } from '#core/ui/layout/note.tsx';
import { Section } from '#core/ui/layout/section.tsx';
import { Row, Stack } from '#core/ui/layout/stack.tsx';
import { FromServer } from '../../../components/from-server.tsx';
import {
  type BackupSchedule,
  backupScheduleProvider,
  saveBackupSchedule,
  scheduleFailed,
  scheduleNeedsServer,
} from '../../../data/backup-schedule.ts';
import * as texts from './texts.ts';

/** The weekly backup on the server. */
export function BackupScheduleCard() {
  const t = useText();
  return (
    <Section
      title={t(texts.title)}
      facts={<Note size="m">{t(texts.explained)}</Note>}
      testId="backup-schedule"
    >
      <FromServer
        of={backupScheduleProvider}
        offline={scheduleNeedsServer}
        failed={scheduleFailed}
        testIds={{
          loading: 'backup-schedule-loading',
          failed: 'backup-schedule-load-failed',
          retry: 'backup-schedule-retry',
        }}
      >
        {(schedule) => <ScheduleForm schedule={schedule} />}
      </FromServer>
    </Section>
  );
}

/**
 * Needs a loaded schedule, which is why it is a component of its own: its hooks first run when the
 * values are there.
 */
function ScheduleForm({ schedule }: { schedule: BackupSchedule }) {
  const t = useText();
  const container = useContainer();
  // Is not set back after a save. The confirmation also requires a form without changes, so the
  // next edit hides it and no reset is needed.
  const [isSaved, setSaved] = useState(false);
  const form = useForm(schedule, {
    check: checkSchedule,
    // The whole schedule is sent, including the day and the address while the weekly backup is
    // off.
    save: (values) => saveBackupSchedule(container, values),
    failed: scheduleFailed,
    done: () => setSaved(true),
  });
  // Tied to unsaved changes. The guard gets pop as the way to leave, and the form's own functions
  // to learn about a running save and to interrupt it.
  useLeaveGuard(form.dirty, useNavigator().pop, { interrupt: form.interrupt, isSaving: form.isSaving });
  // Whether there are changes decides how the form can be sent: without them, Enter does not save
  // and the button has no handler. The day and the address are drawn only for a weekly backup, but
  // their values stay in the form, so turning the switch off and on again brings them back. The
  // day field can report no choice, which is ignored to keep a day selected.
  return (
    <Form form={form} savesOnEnter={form.dirty}>
      <Stack gap={4}>
        {isSaved && !form.dirty && <Banner message={t(texts.saved)} testId="backup-schedule-message" />}
        <Switch {...form.box('weekly')} label={t(texts.everyWeek)} testId="backup-schedule-weekly" />
        {form.values.weekly && (
          <>
            <ChipField
              label={t(texts.day)}
              value={form.values.weekday}
              onChange={(weekday) => weekday && form.change({ weekday })}
              options={weekdays.all.map((day) => ({
                value: day,
                label: t(weekdays.labels[day]),
                testId: `backup-schedule-day-${day}`,
              }))}
              testId="backup-schedule-weekday"
            />
            <TextField
              {...form.field('email')}
              label={t(texts.email)}
              type="email"
              dir="ltr"
              maxLength={textLimits.backup.email}
              testId="backup-schedule-email"
            />
          </>
        )}
        <FormMessage form={form} testId="backup-schedule-message" />
        <Row>
          <IntentButton
            label={t(save)}
            icon={mdiContentSaveOutline}
            loading={form.busy}
            {...(form.dirty && { onPress: form.submit })}
            testId="backup-schedule-save"
          />
        </Row>
      </Stack>
    </Form>
  );
}

/**
 * Returns the error for the address, or undefined if there is none. With the weekly backup on, an
 * address of three spaces trims to nothing and gives emailNeeded. With it off, the same address
 * passes, so the backup can be turned off without one.
 */
function checkSchedule({ weekly, email }: BackupSchedule) {
  const address = email.trim();
  // Comes before the check of the form of the address, so that a missing one gets its own text
  // instead of the one for an invalid address.
  if (!address) return { email: weekly ? texts.emailNeeded : undefined };
  return { email: isEmail(address) ? undefined : invalidEmail };
}
