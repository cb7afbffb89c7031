/*
 * Shows the link of a finished invitation, with buttons to copy it or to pass it on through
 * WhatsApp. The sentence above the link depends on the channel that was chosen in the form, while
 * the WhatsApp button depends only on whether the server gave a link for it. A failure to open
 * WhatsApp is told in a snack, and a successful copy on the button itself.
 */
import { mdiCheck, mdiContentCopy, mdiWhatsapp } from '@mdi/js';
import { useState } from 'react';
import { copyTextProvider, openUrlProvider } from '#core/device/capabilities.ts';
import { inOwnDirection } from '#core/l10n/isolate.ts';
import { useText } from '#core/l10n/language.ts';
import { useContainer } from '#core/providers/react.tsx';
import { IntentButton } from '#core/ui/actions/intent-button.tsx';
import { showSnack } from '#core/ui/feedback/snack.ts';
import { Row, Stack } from '#core/ui/layout/stack.tsx';
import { ModalScaffold } from '#core/ui/modal/modal-scaffold.tsx';
import { useClose } from '#core/ui/modal/modal-scope.ts';
import type { Invitation, InviteChannel } from '../../data/team-api.ts';
import styles from './invitation-ready.module.css';
import * as texts from './texts.ts';

interface InvitationReadyProps {
  invitation: Invitation;
  /** How it was sent. The link can also be shared in other ways. */
  channel: InviteChannel;
}

/** Shows the link of an invitation, to share it with the new member. */
export function InvitationReady({ invitation, channel }: InvitationReadyProps) {
  const { member, link, whatsappLink } = invitation;
  const t = useText();
  const container = useContainer();
  // Closes without a value, since `inviteMember` promises its caller nothing about the result.
  const close = useClose();
  // Nothing sets this back, so the button keeps its check mark until the dialog is closed.
  const [isCopied, setCopied] = useState(false);

  async function openWhatsapp(): Promise<void> {
    const isOpen = await container.read(openUrlProvider)(whatsappLink);
    // The message asks to copy the link instead, which stays possible because the dialog remains
    // open.
    if (!isOpen) showSnack(container, t(texts.whatsappFailed));
  }

  async function copy(): Promise<void> {
    await container.read(copyTextProvider)(link);
    // Comes after the wait, so that the button does not claim a copy if copying throws.
    setCopied(true);
  }

  return (
    <ModalScaffold
      title={t(texts.invitationReady)}
      primaryLabel={t(texts.done)}
      onPrimary={() => close()}
      showCancel={false}
      testIds={{ primary: 'staff-share-done' }}
    >
      <Stack gap={4} testId="staff-share">
        <p>{t(texts.sentBy[channel], { name: inOwnDirection(member.name) })}</p>
        <p className={styles.link} dir="ltr" data-testid="staff-share-link">
          {link}
        </p>
        <Row>
          {whatsappLink && (
            <IntentButton
              label={t(texts.sendWithWhatsapp)}
              icon={mdiWhatsapp}
              intent="communicate"
              onPress={openWhatsapp}
              testId="staff-share-whatsapp"
            />
          )}
          <IntentButton
            label={t(isCopied ? texts.linkCopied : texts.copyLink)}
            icon={isCopied ? mdiCheck : mdiContentCopy}
            variant="outline"
            onPress={copy}
            testId="staff-share-copy"
          />
        </Row>
      </Stack>
    </ModalScaffold>
  );
}
