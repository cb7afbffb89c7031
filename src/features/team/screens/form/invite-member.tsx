/*
 * Invites a new member in one modal with two steps: first the form, then the link to share. Saving
 * sends the typed values under the form's id, refreshes the team and returns the invitation, which
 * `done` puts into the state. That state decides which step is shown. The caller has to pass a
 * loaded team, because the suggested branch and the choices for role and branch are taken from it.
 */
import { mdiMessageTextOutline, mdiSend, mdiWhatsapp } from '@mdi/js';
import { useState } from 'react';
import { textLimits } from '#core/data/text-limits.ts';
import { useText } from '#core/l10n/language.ts';
import type { Container } from '#core/providers/index.ts';
import { useContainer, useWatch } from '#core/providers/react.tsx';
import { viewerProvider } from '#core/shop/viewer.ts';
import { FieldGroup } from '#core/ui/fields/field-group.tsx';
import { PersonNameField } from '#core/ui/fields/person-name-field.tsx';
import { PhoneField } from '#core/ui/fields/phone-field.tsx';
import { SegmentedChoice } from '#core/ui/fields/segmented-choice.tsx';
import { FormDialog } from '#core/ui/form/form-dialog.tsx';
import { useForm } from '#core/ui/form/use-form.ts';
import { showModal } from '#core/ui/modal/show-modal.ts';
import { type Invitation, reloadTeam, teamApiProvider } from '../../data/team-api.ts';
import type { Team } from '../../data/team-member.ts';
import * as words from '../../texts.ts';
import { InvitationReady } from './invitation-ready.tsx';
import { MemberFields } from './member-fields.tsx';
import * as texts from './texts.ts';
import { checkInvitation, memberValues, newInvitation } from './typed-member.ts';

/**
 * Resolves when the modal closes, also if nobody was invited. Callers need not refresh anything,
 * since the dialog does that itself.
 */
export function inviteMember(container: Container, team: Team): Promise<unknown> {
  return showModal(container, <InvitationDialog team={team} />, { fullScreenOnPhone: true });
}

/** Asks for the new member's details, and then shows the link of the invitation. */
function InvitationDialog({ team }: { team: Team }) {
  const t = useText();
  const container = useContainer();
  // Undefined as long as the form is shown.
  const [invitation, setInvitation] = useState<Invitation>();
  // An empty list means that the viewer works in all branches. The suggested branch is picked from
  // these.
  const { branchIds: own = [] } = useWatch(viewerProvider) ?? {};
  const form = useForm(newInvitation(team, own), {
    of: 'invite-member',
    check: checkInvitation,
    // The `id` comes from the form and is not made here, because `invite` avoids a second
    // invitation only if a repeated try has the same id.
    async save({ phone, sendVia: channel, ...typed }, { id }) {
      // `memberValues` passes on only the fields that it knows, so the phone and the channel are
      // added beside it.
      const member = { ...memberValues(typed), phone, channel };
      const invited = await container.read(teamApiProvider).invite(id, member);
      // Refreshed as soon as the invitation exists and not when the modal closes, so the list is
      // renewed however the second step is left.
      reloadTeam(container);
      return invited;
    },
    done: setInvitation,
    failed: texts.notSaved,
  });
  const { sendVia } = form.values;
  // Has to stay below all hooks, because React needs them in the same order in both steps. The
  // form's values are still there in the second step, which is how the chosen channel reaches it.
  if (invitation) return <InvitationReady invitation={invitation} channel={sendVia} />;
  return (
    <FormDialog
      title={t(words.inviteMember)}
      saveLabel={t(texts.sendInvitation)}
      saveIcon={mdiSend}
      form={form}
      testIds={{ save: 'staff-form-save', cancel: 'staff-form-cancel', message: 'staff-form-error' }}
    >
      <PersonNameField
        {...form.field('name')}
        label={t(words.name)}
        required
        autoFocus
        maxLength={textLimits.member.name}
        testId="staff-form-name"
      />
      <PhoneField
        {...form.field('phone')}
        label={t(words.phone)}
        helper={t(texts.phoneHelp)}
        required
        testId="staff-form-phone"
      />
      <MemberFields form={form} team={team} />
      <FieldGroup label={t(texts.sendVia)}>
        <SegmentedChoice
          {...form.field('sendVia')}
          label={t(texts.sendVia)}
          options={[
            { value: 'sms', label: t(texts.channels.sms), icon: mdiMessageTextOutline },
            { value: 'whatsapp', label: t(texts.channels.whatsapp), icon: mdiWhatsapp },
          ]}
          testId="staff-form-send-via"
        />
      </FieldGroup>
    </FormDialog>
  );
}
