/*
 * Asks for confirmation before local data is erased, and says how much unsent work would be lost.
 * The dialog erases nothing itself: it closes with true, and the caller acts on that answer.
 */
import { useState } from 'react';
import { unsyncedChangesLostOrNothing } from '#core/l10n/counts/changes.ts';
import { useText } from '#core/l10n/language.ts';
import { reset } from '#core/l10n/messages.ts';
import { TextField } from '#core/ui/fields/text-field.tsx';
import { Stack } from '#core/ui/layout/stack.tsx';
import { ModalScaffold } from '#core/ui/modal/modal-scaffold.tsx';
import { useClose } from '#core/ui/modal/modal-scope.ts';
import styles from './reset-dialog.module.css';
import * as texts from './texts.ts';

/** The word to type for confirmation, the same in every language. */
const WORD = 'SUPPRIMER';

interface ResetDialogProps {
  /** The number of changes, files and unlock codes that were not sent yet. */
  lost: number;
}

/**
 * The primary button gets its handler only while the typed word matches. Spaces around it are
 * ignored, but case counts: " SUPPRIMER " is accepted and "supprimer" is not. The loss line is
 * always shown, and is styled as a loss only when the count is above zero.
 */
export function ResetDialog({ lost }: ResetDialogProps) {
  const t = useText();
  const close = useClose<boolean>();
  const [word, setWord] = useState('');
  return (
    <ModalScaffold
      title={t(texts.resetLocalData)}
      primaryLabel={t(reset)}
      primaryIntent="danger"
      {...(word.trim() === WORD && { onPrimary: () => close(true) })}
    >
      <Stack gap={4} testId="settings-reset-confirm">
        <p>{t(texts.explanation)}</p>
        <p className={lost > 0 ? styles.loss : undefined} data-testid="settings-reset-pending">
          {t(unsyncedChangesLostOrNothing, { count: lost })}
        </p>
        <TextField
          label={t(texts.typeWord, { word: WORD })}
          value={word}
          onChange={setWord}
          autoFocus
          testId="settings-reset-word"
        />
      </Stack>
    </ModalScaffold>
  );
}
