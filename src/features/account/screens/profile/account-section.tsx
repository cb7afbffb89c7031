/*
 * Shows the name and e-mail fields of the profile form and, beside the address, whether it is
 * verified. The fields hold what is being typed, while the mark comes from the profile that the
 * form carries. Saving happens elsewhere, through the same form object.
 */
import { mdiCheckDecagramOutline, mdiClockOutline } from '@mdi/js';
import { useText } from '#core/l10n/language.ts';
import { PersonNameField } from '#core/ui/fields/person-name-field.tsx';
import { TextField } from '#core/ui/fields/text-field.tsx';
import { FormSection } from '#core/ui/form/form-section.tsx';
import { Icon } from '#core/ui/icon.tsx';
import * as texts from '../../texts.ts';
import styles from './account-section.module.css';
import type { ProfileForm } from './use-profile-form.ts';

/**
 * Needs the form from `useProfileForm`, because `form.profile` supplies the address and its state.
 * Without a profile or an address there, the e-mail field has no mark.
 */
export function AccountSection({ form }: { form: ProfileForm }) {
  const t = useText();
  return (
    <FormSection title={t(texts.myAccount)} testId="users.profile.account">
      <PersonNameField
        {...form.field('name')}
        label={t(texts.nameLabel)}
        required
        autoComplete="name"
        testId="users.profile.name"
      />
      <TextField
        {...form.field('email')}
        label={t(texts.emailLabel)}
        helper={t(texts.emailHelp)}
        type="email"
        autoComplete="email"
        dir="ltr"
        end={form.profile?.email && <EmailState isVerified={form.profile.isEmailVerified} />}
        testId="users.profile.email"
      />
    </FormSection>
  );
}

/**
 * Colour, icon and words all follow the one flag, so they cannot contradict each other.
 */
function EmailState({ isVerified }: { isVerified: boolean }) {
  const t = useText();
  return (
    <span className={isVerified ? styles.verified : styles.waiting}>
      <Icon path={isVerified ? mdiCheckDecagramOutline : mdiClockOutline} size={16} />
      {t(isVerified ? texts.verified : texts.notVerified)}
    </span>
  );
}
