/*
 * Builds the profile page from the current session: a head with name, role and shop, the editable
 * account fields, and sections for sign-in, preferences, device and session. One form object ties
 * the account fields to the save bar in the footer. The other sections get no part of that form,
 * so what they change does not wait for the save bar.
 */
import { MemberAvatar } from '#core/auth/member-avatar.tsx';
import { type AuthSession, currentSessionProvider } from '#core/auth/session.ts';
import { staffRoles } from '#core/codes/staff.ts';
import { nameOfCode } from '#core/data/codes.ts';
import { joinFacts } from '#core/l10n/isolate.ts';
import { useText } from '#core/l10n/language.ts';
import { useWatch } from '#core/providers/react.tsx';
import { Form } from '#core/ui/form/form.tsx';
import { FormBody, formWidths } from '#core/ui/form/form-body.tsx';
import { SaveBar } from '#core/ui/form/save-bar.tsx';
import { UserText } from '#core/ui/list/user-text.tsx';
import { Page } from '#core/ui/page/page.tsx';
import { myProfile } from '../../texts.ts';
import { AccountSection } from './account-section.tsx';
import { DeviceSecuritySection } from './device-security-section.tsx';
import styles from './my-profile-screen.module.css';
import { PreferencesSection } from './preferences-section.tsx';
import { SessionSection } from './session-section.tsx';
import { SignInSection } from './sign-in-section.tsx';
import { useProfileForm } from './use-profile-form.ts';

/** The member's own account. */
export function MyProfileScreen() {
  // Renders nothing without a session. The split in two components lets `MyProfile` call
  // `useProfileForm` with a session that surely exists, since a hook cannot be called
  // conditionally.
  const session = useWatch(currentSessionProvider);
  return session && <MyProfile session={session} />;
}

function MyProfile({ session }: { session: AuthSession }) {
  const t = useText();
  const { user } = session;
  // Created here, above both the page's footer and its body, because the save bar and the account
  // fields need the same one.
  const form = useProfileForm(session);
  return (
    <Page title={t(myProfile)} maxWidth={formWidths[1]} footer={<SaveBar form={form} />}>
      <FormBody>
        <Head session={session} />
        <Form form={form}>
          <AccountSection form={form} />
        </Form>
        <SignInSection user={user} />
        <PreferencesSection />
        <DeviceSecuritySection user={user} />
        <SessionSection user={user} />
      </FormBody>
    </Page>
  );
}

/** The member and their shop. */
function Head({ session: { user, tenant } }: { session: AuthSession }) {
  const t = useText();
  // Only the first role is shown, even if the member has several. Without roles, `role` is
  // undefined and the shop's name is the only fact in the line below.
  const [role] = user.roles;
  const about = [role && nameOfCode(t, staffRoles, role), tenant.name];
  return (
    <header className={styles.head}>
      <MemberAvatar name={user.name} radius={28} />
      <div className={styles.words}>
        <h2 className={styles.name}>
          <UserText>{user.name}</UserText>
        </h2>
        <p className={styles.about}>{joinFacts(about)}</p>
      </div>
    </header>
  );
}
