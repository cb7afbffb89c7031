/*
 * Shows the team as a list with search and filters, from which members can be invited, opened or
 * changed through a menu. `teamProvider` supplies the roles, the branches and the state of
 * loading, and `teamMembersProvider`, which is derived from it, supplies the rows. A refresh of
 * the team therefore updates the whole screen. Inviting needs the loaded team, so that button
 * depends on the data, while the way to the roles does not.
 */
import { mdiAccountGroupOutline, mdiAccountPlusOutline, mdiShieldAccountOutline } from '@mdi/js';
import { staffStatuses } from '#core/codes/staff.ts';
import { useText } from '#core/l10n/language.ts';
import { all } from '#core/l10n/messages.ts';
import { useNavigator } from '#core/navigation/navigator.ts';
import { useContainer, useWatch } from '#core/providers/react.tsx';
import type { ListInUse } from '#core/shop/use-filtered-list.ts';
import { useLoadedList } from '#core/shop/use-loaded-list.ts';
import { useRecordActions } from '#core/ui/actions/record-actions.ts';
import { FilterMenu } from '#core/ui/chips/filter-menu.tsx';
import { OnlineErrorView } from '#core/ui/feedback/online-error-view.tsx';
import { codeOptions } from '#core/ui/fields/option.ts';
import { ListPage } from '#core/ui/list/list-page.tsx';
import { showMenu } from '#core/ui/menu/show-menu.tsx';
import { useFresh } from '../../components/use-fresh.ts';
import { isListed, type MemberFilter, wholeTeam } from '../../data/member-filter.ts';
import { teamMembersProvider, teamProvider } from '../../data/team-api.ts';
import type { TeamMember } from '../../data/team-member.ts';
import { memberPath, rolesPath } from '../../paths.ts';
import * as words from '../../texts.ts';
import { inviteMember } from '../form/invite-member.tsx';
import { memberActions } from '../member-actions.tsx';
import { MemberCard } from './member-card.tsx';
import { memberColumns } from './member-columns.tsx';
import * as texts from './texts.ts';

/** The shop's members, and pending invitations. */
export function TeamScreen() {
  const t = useText();
  const container = useContainer();
  const navigator = useNavigator();
  // Watched beside the list because the rows lack the roles and branches that an invitation needs,
  // and because the error view needs the team's error.
  const team = useWatch(teamProvider);
  useFresh(teamProvider);
  const list = useLoadedList(teamMembersProvider, wholeTeam, isListed);
  // The hook runs here once, and the function it returns is called later for the row whose menu is
  // opened, since hooks cannot run inside an event handler.
  const offer = useRecordActions(memberActions);
  const { data } = team;
  // Used twice: as the page's main button and in the empty list. The main button is shown while
  // the team is loading or once there is data, so it is left out if loading failed with nothing to
  // show. `onPress` is undefined until the data has arrived.
  const invite = {
    label: t(words.inviteMember),
    icon: mdiAccountPlusOutline,
    // The team contains the roles and branches to choose from. Until it is there, the button keeps its place beside the others.
    onPress: data && (() => inviteMember(container, data)),
    testId: 'staff-invite',
  };
  // The error view gets an error only in the status 'error', and false otherwise. Its retry goes
  // through the list, not directly to the provider. The ids passed to `offer` contain the member's
  // id, so that the actions of different rows can be told apart.
  return (
    <ListPage
      name="staff"
      list={list}
      title={t(words.users)}
      primary={data || team.status === 'loading' ? invite : undefined}
      actions={[
        {
          label: t(words.rolesAndPermissions),
          icon: mdiShieldAccountOutline,
          onPress: () => navigator.push(rolesPath),
          testId: 'staff-roles',
        },
      ]}
      searchHint={t(texts.searchHint)}
      filters={<Filters list={list} />}
      columns={memberColumns}
      rowHeight={56}
      card={(member) => <MemberCard member={member} />}
      onOpen={({ id }) => navigator.push(memberPath(id))}
      onMenu={(member, at) =>
        showMenu(container, {
          title: member.name,
          at,
          actions: offer(member, {
            edit: `staff-edit-${member.id}`,
            resend: `staff-resend-${member.id}`,
            cancel: `staff-cancel-invite-${member.id}`,
          }),
        })
      }
      empty={{
        icon: mdiAccountGroupOutline,
        title: t(texts.noMembers),
        message: t(texts.noMembersHint),
        action: invite,
      }}
      loadFailed={
        <OnlineErrorView
          error={team.status === 'error' && team.error}
          title={t(words.teamNotLoaded)}
          offline={t(words.needsServer)}
          onRetry={list.retry}
          name="staff"
        />
      }
    />
  );
}

/**
 * Each menu passes just its own field to `change`. The role filter holds the role's name and not
 * its id, so whatever tests a member against the filter has to compare names.
 */
function Filters({ list: { filter, change } }: { list: ListInUse<MemberFilter, TeamMember> }) {
  const t = useText();
  // The roles come from the team because the list contains only members. Until it is loaded, the
  // role menu has no roles to offer.
  const roles = useWatch(teamProvider).data?.roles ?? [];
  return (
    <>
      <FilterMenu
        label={t(words.status)}
        noneLabel={t(all)}
        options={codeOptions(t, staffStatuses)}
        value={filter.status}
        onChange={(status) => change({ status })}
        testId="staff-status-filter"
      />
      <FilterMenu
        label={t(words.role)}
        noneLabel={t(all)}
        options={roles.map(({ name, label }) => ({ value: name, label: t(label) }))}
        value={filter.role}
        onChange={(role) => change({ role })}
        testId="staff-role-filter"
      />
    </>
  );
}
