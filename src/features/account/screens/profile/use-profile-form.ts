/*
 * Joins two sources into one form: the session, which has the name at once, and the server's
 * profile, which adds the address. Saving goes through saveProfile, then updates the local profile
 * and finally the name in the session.
 */
import { useEffect, useState } from 'react';
import type { AuthSession } from '#core/auth/session.ts';
import { sessionActionsProvider } from '#core/auth/session-controller.ts';
import { invalidEmail, isEmail } from '#core/data/is-email.ts';
import { textLimits } from '#core/data/text-limits.ts';
import { isolate } from '#core/l10n/isolate.ts';
import { useText } from '#core/l10n/language.ts';
import type { Text } from '#core/l10n/text.ts';
import { useContainer } from '#core/providers/react.tsx';
import { showSnack } from '#core/ui/feedback/snack.ts';
import { fieldRequired } from '#core/ui/fields/field-errors.ts';
import { useForm } from '#core/ui/form/use-form.ts';
import { accountApiProvider, type Profile } from '../../data/account-api.ts';
import * as texts from '../../texts.ts';
import { saveProfile } from './save-profile.tsx';

/**
 * The form for the member's name and e-mail address. Only the server knows the address, so it may arrive late or not at
 * all.
 */
export function useProfileForm(session: AuthSession) {
  const { user } = session;
  const t = useText();
  const container = useContainer();
  const [profile, setProfile] = useState<Profile>();

  useEffect(() => {
    // Keeps an answer that arrives after unmounting, or after a change of container, from setting
    // state.
    let isShown = true;
    const show = (loaded: Profile) => isShown && setProfile(loaded);
    container
      .read(accountApiProvider)
      .profile()
      .then(show, () => {});
    return () => {
      isShown = false;
    };
  }, [container]);

  // Before the profile is loaded, or if loading fails, the name comes from the session and the
  // address counts as empty.
  const saved = { name: profile?.name ?? user.name, email: profile?.email ?? '' };
  const form = useForm(saved, {
    check: ({ name, email }) => ({ name: nameProblem(name.trim()), email: emailProblem(email.trim()) }),
    async save(_, { changes }) {
      const email = changes.email?.trim();
      // An unchanged field stays undefined and is left alone, whereas a cleared address arrives as
      // an empty text and is removed.
      const updated = await saveProfile(container, { name: changes.name?.trim(), email });
      // The proof dialog was closed without a result, so the profile and session stay as they
      // were.
      if (!updated) return false;
      setProfile(updated);
      // A removed address is an empty text, so it gets the plain message instead of the one about
      // a link.
      showSnack(container, email ? t(texts.linkSentTo, { email: isolate(email) }) : t(texts.profileSaved));
      await container.read(sessionActionsProvider).updateUser(session, { name: updated.name });
      return updated;
    },
  });
  return { ...form, profile };
}

export type ProfileForm = ReturnType<typeof useProfileForm>;

function nameProblem(name: string): Text | undefined {
  if (!name) return fieldRequired;
  // The caller has trimmed the name, so "A " counts as one character and is refused, while "Al"
  // passes.
  if (name.length < 2) return texts.atLeast2;
  return name.length > textLimits.profile.name ? texts.atMost150 : undefined;
}

function emailProblem(email: string): Text | undefined {
  // An empty address passes, because it is optional.
  if (email && !isEmail(email)) return invalidEmail;
  return email.length > textLimits.profile.email ? texts.atMost190 : undefined;
}
