/*
 * Defines the actions on a quote: label, icon, permission, when each is offered and what it runs.
 * The hook watches the day and the setting that enables quotes, builds the table from them and
 * hands it to `useRecordActions`. Most actions that change a quote share the helper `manages`,
 * which leaves the decision to `offersQuoteAction`. The work itself is done by the dialogs and
 * transactions of the neighbouring modules.
 */
import {
  mdiCalendarArrowRight,
  mdiCancel,
  mdiCheck,
  mdiClose,
  mdiContentDuplicate,
  mdiDelete,
  mdiOpenInNew,
  mdiPencilOutline,
  mdiPrinter,
  mdiReplay,
  mdiWhatsapp,
} from '@mdi/js';
import { deleteLabel, duplicate, edit, print } from '#core/l10n/messages.ts';
import { navigatorProvider } from '#core/navigation/navigator.ts';
import { useWatch } from '#core/providers/react.tsx';
import { syncWriterProvider } from '#core/sync/sync-providers.ts';
import type { Day } from '#core/time/day.ts';
import { todayProvider } from '#core/time/now.ts';
import { type RecordAction, useRecordActions } from '#core/ui/actions/record-actions.ts';
import { offersQuoteAction, type QuoteAction } from '../../data/quote-actions.ts';
import { quotesEnabledSetting } from '../../data/quote-settings.ts';
import type { QuoteSummary } from '../../data/read/quote-summary.ts';
import { reopenQuote } from '../../data/write/move-quote.ts';
import { editQuotePath, quotePath } from '../../paths.ts';
import { askForAnswer } from './ask-for-answer.tsx';
import { askForExtension } from './ask-for-extension.tsx';
import { askToDuplicate } from './ask-to-duplicate.tsx';
import { askToCancelQuote, askToDeleteQuote } from './ask-to-end-quote.ts';
import { printQuote } from './print-quote.ts';
import { sendByWhatsApp } from './send-by-whatsapp.ts';
import * as texts from './texts.ts';

/** The actions on a quote, for the list and its page: `offer(quote, { print: 'quote-print' })`. */
export function useQuoteCommands() {
  // Both values are watched, so the actions on offer follow when the day or the setting changes.
  const isEnabled = useWatch(quotesEnabledSetting);
  return useRecordActions(quoteCommands(useWatch(todayProvider), isEnabled));
}

/**
 * Turns a path function into a `run`, so that `open` and `edit` differ only in their target. It
 * returns before the navigation is done.
 */
const open = (path: (id: string) => string) =>
  ((container, { id }) => void container.read(navigatorProvider).push(path(id))) satisfies Command['run'];

type Command = RecordAction<QuoteSummary>;

function quoteCommands(today: Day, isEnabled: boolean) {
  // The conditions shared by actions that manage a quote. The result is spread into a command, so
  // a `needs` or `fits` written after it would replace the shared one.
  const manages = (action: QuoteAction) =>
    ({
      needs: ['quotes.manage'],
      // The day matters because a quote can expire: the same quote may offer other actions
      // tomorrow.
      fits: (quote) => isEnabled && offersQuoteAction(quote, action, today),
    }) satisfies Partial<Command>;
  return {
    open: { label: texts.openQuote, icon: mdiOpenInNew, run: open(quotePath) },
    edit: { ...manages('edit'), label: edit, icon: mdiPencilOutline, run: open(editQuotePath) },
    print: { label: print, icon: mdiPrinter, intent: 'print', needs: ['quotes.view'], run: printQuote },
    accept: {
      ...manages('answer'),
      label: texts.noteAcceptance,
      icon: mdiCheck,
      intent: 'positive',
      // `accept` and `refuse` open the same dialog, and the boolean only sets which answer is
      // chosen at first.
      run: (container, quote) => askForAnswer(container, quote, true),
    },
    refuse: {
      ...manages('answer'),
      label: texts.noteRefusal,
      icon: mdiClose,
      intent: 'warning',
      run: (container, quote) => askForAnswer(container, quote, false),
    },
    whatsapp: {
      label: texts.sendByWhatsApp,
      icon: mdiWhatsapp,
      intent: 'communicate',
      needs: ['quotes.view'],
      // Follows the rule for noting an answer, but doesn't look at `isEnabled`, and viewing rights
      // are enough.
      fits: (quote) => offersQuoteAction(quote, 'answer', today),
      run: sendByWhatsApp,
    },
    extend: {
      ...manages('extend'),
      label: texts.extend,
      icon: mdiCalendarArrowRight,
      run: askForExtension,
    },
    reopen: {
      ...manages('reopen'),
      label: texts.reopen,
      icon: mdiReplay,
      // Opens no dialog of its own, unlike the other actions that change the quote's state.
      run: (container, { id }) => container.read(syncWriterProvider).transaction(reopenQuote, id),
    },
    duplicate: {
      label: duplicate,
      icon: mdiContentDuplicate,
      needs: ['quotes.manage'],
      // The state of the quote plays no part, so a cancelled or refused one can be copied too.
      fits: () => isEnabled,
      run: askToDuplicate,
    },
    cancel: {
      ...manages('cancel'),
      label: texts.cancelQuote,
      icon: mdiCancel,
      intent: 'danger',
      run: askToCancelQuote,
    },
    remove: {
      ...manages('delete'),
      label: deleteLabel,
      icon: mdiDelete,
      intent: 'danger',
      run: askToDeleteQuote,
    },
  } satisfies Record<string, Command>;
}
