/*
 * Shows one team member, with actions and with tabs for the profile and the devices. MemberScreen
 * loads the member by id and deals with loading and errors, so Member can count on a loaded
 * record. The actions come from the memberActions table, and Member decides where each one goes:
 * editing as the next step, resending as a pinned action, cancelling in the overflow.
 */
import { useText } from '#core/l10n/language.ts';
import { useNavigator } from '#core/navigation/navigator.ts';
import { useContainer, useWatch } from '#core/providers/react.tsx';
import { useRecordActions } from '#core/ui/actions/record-actions.ts';
import { DetailLayout } from '#core/ui/detail/detail-layout.tsx';
import { OnlineErrorView } from '#core/ui/feedback/online-error-view.tsx';
import { Skeleton } from '#core/ui/feedback/skeleton.tsx';
import { Page } from '#core/ui/page/page.tsx';
import { MemberStatus, useMemberWords } from '../../components/member-facts.tsx';
import { useFresh } from '../../components/use-fresh.ts';
import { teamMemberProvider } from '../../data/team-api.ts';
import type { TeamMember } from '../../data/team-member.ts';
import { teamPath } from '../../paths.ts';
import * as words from '../../texts.ts';
import { memberActions } from '../member-actions.tsx';
import { MemberDevices } from './member-devices.tsx';
import { MemberProfile } from './member-profile.tsx';
import * as texts from './texts.ts';

export function MemberScreen({ id }: { id: string }) {
  const t = useText();
  const container = useContainer();
  // The watch, useFresh and the retry share this provider, so a retry refreshes exactly what the
  // screen is waiting for.
  const provider = teamMemberProvider(id);
  const member = useWatch(provider);
  useFresh(provider);
  // Data goes before the status here, the reverse of MemberDevices: if an error arrives while data
  // is still held, the member stays on screen and no error view replaces it.
  if (member.data) return <Member member={member.data} />;
  return (
    <Page title={t(words.users)}>
      {member.status === 'error' ? (
        <OnlineErrorView
          error={member.error}
          title={t(texts.memberNotLoaded)}
          offline={t(words.needsServer)}
          onRetry={() => container.refresh(provider)}
          name="staff"
        />
      ) : (
        <Skeleton variant="detail" count={3} padding={0} testId="staff-detail-loading" />
      )}
    </Page>
  );
}

function Member({ member }: { member: TeamMember }) {
  const t = useText();
  const navigator = useNavigator();
  const say = useMemberWords();
  const offer = useRecordActions(memberActions);
  // offer gives a list even for a single action, hence the destructuring. If the list were empty,
  // edit would be undefined and the layout would get no next step.
  const [edit] = offer(member, { edit: 'staff-detail-edit' });
  return (
    <DetailLayout
      title={member.name}
      breadcrumbs={[{ label: t(words.users), onPress: () => navigator.go(teamPath) }]}
      facts={say.place(member)}
      chips={<MemberStatus status={member.status} />}
      nextStep={edit}
      actions={offer(member, { resend: { testId: 'staff-detail-resend', pinned: true } })}
      overflow={offer(member, {
        cancel: {
          testId: 'staff-detail-cancel-invite',
          // Receives the boolean of cancelInvitation. True leaves the page, as the invitation it
          // was about is gone; false, after a refused confirmation, stays.
          done: (isCancelled) => isCancelled && navigator.pop(),
        },
      })}
      tabs={[
        {
          id: 'profile',
          label: t(texts.profile),
          content: <MemberProfile member={member} />,
          testId: 'staff-tab-profile',
        },
        {
          id: 'devices',
          label: t(words.devices),
          content: <MemberDevices memberId={member.id} />,
          testId: 'staff-tab-devices',
        },
      ]}
      testId="staff-detail"
    />
  );
}
