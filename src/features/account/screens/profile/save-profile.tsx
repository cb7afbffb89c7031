import type { OwnSecret } from '#core/auth/auth-api.ts';
import type { Container } from '#core/providers/index.ts';
import { showModal } from '#core/ui/modal/show-modal.ts';
import { accountApiProvider, type Profile } from '../../data/account-api.ts';
import { EmailProofDialog, type ProvenSave } from '../dialogs/email-proof-dialog.tsx';

interface Changes {
  readonly name: string | undefined;
  /** An empty text removes the address. */
  readonly email: string | undefined;
}

/** Saves the changed fields. A new e-mail address requires the password or PIN, and nothing is saved without it. */
export async function saveProfile(
  container: Container,
  { name, email }: Changes,
): Promise<Profile | undefined> {
  const api = container.read(accountApiProvider);
  const changes = name === undefined ? {} : { name };
  if (email === undefined) return api.update(changes);
  const send = (secret: OwnSecret) => api.update({ ...changes, email: email || null, ...secret });
  const result = await showModal<ProvenSave>(container, <EmailProofDialog send={send} />, { size: 's' });
  if (result && 'error' in result) throw result.error;
  return result?.profile;
}
