/*
 * Lists the phone number and the password, each with a way to change it. Both changes follow one
 * pattern: open a page or dialog, wait for its result, and confirm in the snack bar only if that
 * result says something changed. The change itself is made by the page or dialog, not here.
 */
import type { SessionUser } from '#core/auth/session.ts';
import { passwordLabel, phoneLabel } from '#core/auth/texts.ts';
import { useText } from '#core/l10n/language.ts';
import { useNavigator } from '#core/navigation/navigator.ts';
import { formatPhone } from '#core/phone/phone.ts';
import { useContainer } from '#core/providers/react.tsx';
import { IntentButton } from '#core/ui/actions/intent-button.tsx';
import { showSnack } from '#core/ui/feedback/snack.ts';
import { Section } from '#core/ui/layout/section.tsx';
import { SectionRow } from '#core/ui/layout/section-row.tsx';
import { showModal } from '#core/ui/modal/show-modal.ts';
import { changePhonePath } from '../../paths.ts';
import * as texts from '../../texts.ts';
import { PasswordDialog } from '../dialogs/password-dialog.tsx';

/** The phone number, password and PIN. */
export function SignInSection({ user }: { user: SessionUser }) {
  const t = useText();
  const container = useContainer();
  const navigator = useNavigator();

  async function changeNumber(): Promise<void> {
    // The page hands back the new number as its result. Without one, nothing is shown.
    const phone = await navigator.push<string>(changePhonePath);
    if (phone) showSnack(container, t(texts.numberChanged, { phone: formatPhone(phone) }));
  }
  async function changePassword(): Promise<void> {
    // The result only tells whether the password was changed, so the password itself does not come
    // back to this component.
    const changed = await showModal<boolean>(container, <PasswordDialog />, { size: 's' });
    if (changed) showSnack(container, t(texts.passwordChanged));
  }

  return (
    <Section title={t(texts.signIn)} testId="users.profile.sign_in">
      <SectionRow
        label={t(phoneLabel)}
        detail={user.phone && formatPhone(user.phone)}
        end={<IntentButton label={t(texts.changeNumber)} variant="outline" size="m" onPress={changeNumber} />}
        testId="users.profile.phone"
      />
      <SectionRow
        label={t(passwordLabel)}
        detail={t(texts.othersSignedOut)}
        onPress={changePassword}
        testId="users.profile.password"
      />
    </Section>
  );
}
