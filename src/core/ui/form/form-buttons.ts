import { mdiContentSaveOutline } from '@mdi/js';
import type { Intent } from '../actions/intent-button.tsx';

/** How the buttons of a form are called, on a page and in a dialog. */
export interface FormButtons {
  saveLabel?: string;
  /** What merely saves has the icon for that by itself. */
  saveIcon?: string;
  saveIntent?: Intent;
  /** False while there is nothing to save, or it may not be saved. What is merely wrong is told when somebody tries. */
  canSave?: boolean;
  cancelLabel?: string;
  testIds?: {
    save?: string | undefined;
    cancel?: string | undefined;
    /** Of what is told above the buttons. */
    message?: string | undefined;
    /** Of the cross of a dialog. */
    close?: string | undefined;
  };
}

export function saveIconOf({ saveLabel, saveIcon }: FormButtons): string | undefined {
  return saveIcon ?? (saveLabel === undefined ? mdiContentSaveOutline : undefined);
}
