/*
 * Shows the sign-in screens in the states they can be in, each in a sample app of its own. The
 * helpers build lists of provider overrides that stand in for a session, the users of a device or
 * a pending wipe. The screens table pairs a name with a component and such a list, and the gallery
 * component renders one sample per entry.
 */
import type { ComponentType } from 'react';
import type { DeviceUser } from '#core/auth/device-user.ts';
import { deviceUsersProvider } from '#core/auth/device-users.ts';
import { type LocalWipeReason, localWipeProvider } from '#core/auth/local-wipe.ts';
import { type SessionUser, type SignOutReason, sessionControllerProvider } from '#core/auth/session.ts';
import { someSession } from '#core/auth/some-session.ts';
import { canExportForSupportProvider } from '#core/backup/support/support-archive.ts';
import { type Override, override } from '#core/providers/index.ts';
import { Sample } from '#core/ui/gallery/sample.tsx';
import { SampleApp } from '#core/ui/gallery/sample-app.tsx';
import { Screen } from '#core/ui/gallery/screen.tsx';
import { pendingShopChoiceProvider } from '../data/pending-shop-choice.ts';
import { signupFlowProvider } from '../data/signup-flow.ts';
import { BlockedScreen } from './blocked/blocked-screen.tsx';
import { unsyncedWorkProvider } from './blocked/wipe-view.tsx';
import { LockScreen } from './lock/lock-screen.tsx';
import { LoginScreen } from './login/login-screen.tsx';
import { ShopChoiceScreen } from './login/shop-choice-screen.tsx';
import { ChangePasswordScreen } from './password/change-password-screen.tsx';
import { ForgotPasswordScreen } from './password/forgot-password-screen.tsx';
import { passwordResetChannelsProvider } from './password/phone-step.tsx';
import { SignupAccountScreen } from './sign-up/signup-account-screen.tsx';
import { SignupPhoneScreen } from './sign-up/signup-phone-screen.tsx';
import { WelcomeScreen } from './welcome-screen.tsx';

/**
 * One short and one long shop name, so that the tiles can be seen with both.
 */
const choice = {
  ticket: '',
  shops: [
    { id: '1', name: 'Atelier Benali', role: 'Propriétaire' },
    { id: '2', name: 'Mobile Oran, réparation de téléphones et de tablettes', role: 'Caissier' },
  ],
};

/**
 * Replaces the whole session state with a signed-out one, so a screen can show the text for that
 * reason.
 */
function signedOut(reason: SignOutReason): Override {
  return override(sessionControllerProvider, () => ({ status: 'signedOut', reason }));
}

/**
 * Builds the state of a device whose local data is to be erased. The one number fills all three
 * counters of unsynced work: 3 gives 3 changes, 3 uploads and 3 codes, and 0 gives a wipe that
 * loses nothing. The session reason stays deviceRevoked whatever wipe reason is passed.
 */
function wiping(reason: LocalWipeReason, changes: number): Override[] {
  return [
    signedOut('deviceRevoked'),
    override(localWipeProvider, () => ({ reason })),
    override(unsyncedWorkProvider, async () => ({ changes, uploads: changes, codes: changes })),
    override(canExportForSupportProvider, async () => true),
  ];
}

/** The first member is signed in. */
function members(...names: string[]): Override[] {
  return membersWith({}, ...names);
}

/**
 * Makes one device user per name and signs the first one in. The facts are applied to all of them
 * and come last, so they can replace the id or roles set here. Names double as ids and should
 * differ. At least one name is needed, because the session reads users[0].
 */
function membersWith(facts: Partial<SessionUser>, ...names: string[]): Override[] {
  const tenant = { id: 'shop', name: 'Atelier Benali' };
  const users = names.map((name, index): DeviceUser => {
    // Roles go by position: owner, technician, cashier, and none from the fourth member on.
    const roles = [['owner'], ['technician'], ['cashier']][index] ?? [];
    const { user } = someSession({ id: name, roles, ...facts });
    const pins = { pinFailures: 0, pinDisabled: false, biometricEnabled: false };
    // Gives 0, -1, -2 and so on, which makes the first member the most recently used.
    return { user, tenant, tenantId: tenant.id, lastUsedAt: -index, ...pins };
  });
  // Takes over the first device user and the shared tenant, so the session and the list of users
  // describe the same member and shop.
  const session = { ...someSession(), user: users[0]!.user, tenant };
  return [
    override(sessionControllerProvider, () => ({ status: 'signedIn', session })),
    override(deviceUsersProvider, () => users),
  ];
}

/**
 * Names serve as React keys below and must be unique. Where wiping and members are joined, both
 * override sessionControllerProvider, with the signed-in session of members placed last; keep that
 * order when adding such an entry.
 */
const screens: readonly [name: string, screen: ComponentType, overrides?: readonly Override[]][] = [
  ['welcome', WelcomeScreen],
  ['welcome, with a session that ended', WelcomeScreen, [signedOut('passwordChanged')]],
  ['login', LoginScreen],
  ['shop choice', ShopChoiceScreen, [override(pendingShopChoiceProvider, () => ({ choice }))]],
  ['sign-up: phone', SignupPhoneScreen],
  [
    'sign-up: account',
    SignupAccountScreen,
    [override(signupFlowProvider, () => ({ phone: '+213555123456' }))],
  ],
  [
    'forgotten password',
    ForgotPasswordScreen,
    [override(passwordResetChannelsProvider, async () => new Set(['email']))],
  ],
  ['password to replace', ChangePasswordScreen],
  ['locked, one member', LockScreen, members('Amel Benali')],
  ['locked, without a password', LockScreen, membersWith({ hasPassword: false }, 'Amel Benali')],
  ['locked, several members', LockScreen, members('Amel Benali', 'Karim Haddad', 'نادية سعيدي')],
  ['signed out by the shop', BlockedScreen, [signedOut('deviceRevoked')]],
  ['to be erased', BlockedScreen, wiping('device_revoked', 3)],
  ["another shop's data", BlockedScreen, [...wiping('other_shop', 0), ...members('Amel Benali')]],
  ["a deleted shop's data", BlockedScreen, [...wiping('deleted_shop', 3), ...members('Amel Benali')]],
];

export function SignInScreensGallery() {
  // The component is bound to a capitalised name because JSX reads a lowercase tag as a plain HTML
  // element. Entries without a third item get an empty list of overrides.
  return screens.map(([name, Shown, overrides = []]) => (
    <Sample key={name} name={name} wide>
      <Screen height={800}>
        <SampleApp overrides={overrides}>
          <Shown />
        </SampleApp>
      </Screen>
    </Sample>
  ));
}
