/*
 * Decides which buttons the page of a quote offers and where each one goes: as the next step,
 * among the actions or in the overflow. Most come from useQuoteCommands, which is asked for a few
 * commands at a time so that the order here sets the order on the page. The helper hooks then
 * adapt printing and WhatsApp and add the conversions of an accepted quote.
 */
import { mdiCashRegister, mdiWrenchOutline } from '@mdi/js';
import { useText } from '#core/l10n/language.ts';
import { useNavigator } from '#core/navigation/navigator.ts';
import { useWatch } from '#core/providers/react.tsx';
import { todayProvider } from '#core/time/now.ts';
import type { PageAction } from '#core/ui/page/page-action.ts';
import { useShortcuts } from '#core/ui/page/use-shortcuts.ts';
import { shownQuoteStatus } from '../../data/expiry.ts';
import { isQuoteActionAllowed } from '../../data/quote-actions.ts';
import type { QuoteDetail } from '../../data/read/quote-detail.ts';
import { quotesPath } from '../../paths.ts';
import { useQuoteCommands } from '../actions/quote-commands.ts';
import * as texts from '../actions/texts.ts';

interface PageActions {
  /**
   * Undefined if none of the commands that can be a next step is offered.
   */
  readonly nextStep: PageAction | undefined;
  readonly actions: readonly PageAction[];
  readonly overflow: readonly PageAction[];
}

/** The actions that this member has on the page of a quote. */
export function usePageActions(quote: QuoteDetail): PageActions {
  const navigator = useNavigator();
  const offer = useQuoteCommands();
  const conversions = useConversions(quote);
  // Open means that the quote may still be edited. The status is worked out from today's date,
  // which is watched, so the buttons can change when the day does.
  const isOpen = isQuoteActionAllowed('edit', shownQuoteStatus(quote, useWatch(todayProvider)));

  // Used after the quote has been deleted, when its page has nothing left to show. If there is no
  // page to go back to, the list of quotes takes its place.
  function leave(): void {
    if (navigator.canPop) navigator.pop();
    else navigator.leaveFor(quotesPath);
  }

  // Printing is prepared on its own because its shortcut must be registered even when the button
  // ends up behind another step.
  const print = usePrinting(offer(quote, { print: 'quote-print' }));
  // The first command on offer becomes the next step, and the rest move to the actions. With
  // accept and print on offer, accept is the next step and print an ordinary action; with print
  // alone, print is the next step.
  const [nextStep, ...otherSteps] = [
    ...offer(quote, { accept: 'quote-accept' }).map((accept) => ({ ...accept, isAnswer: true })),
    ...offer(quote, { extend: 'quote-extend', reopen: 'quote-reopen' }),
    ...print,
  ];
  // Both lists below use this with opposite conditions on isOpen, so the button appears once: in
  // the overflow while the quote is open, and pinned among the actions afterwards.
  const duplicate = offer(quote, { duplicate: { testId: 'quote-duplicate', pinned: !isOpen } });
  return {
    nextStep,
    actions: [
      ...offer(quote, { refuse: { testId: 'quote-refuse', pinned: true } }),
      ...(isOpen ? [] : duplicate),
      ...useWhatsApp(quote),
      ...otherSteps,
      ...offer(quote, { edit: 'quote-edit' }),
      ...conversions,
    ],
    overflow: [
      ...(isOpen ? duplicate : []),
      ...offer(quote, {
        cancel: 'quote-cancel',
        remove: { testId: 'quote-delete', done: (isDeleted) => isDeleted && leave() },
      }),
    ],
  };
}

/**
 * Takes the result of an offer, which may be empty. The shortcut hook runs in that case too, with
 * no handler, because a hook must not be called conditionally.
 */
function usePrinting([print]: PageAction[]): PageAction[] {
  useShortcuts({ 'Ctrl+P': print?.onPress });
  return print ? [{ ...print, shortcut: 'Ctrl+P' }] : [];
}

/** Without a phone number, the button is disabled and says what is missing. */
function useWhatsApp(quote: QuoteDetail): PageAction[] {
  const t = useText();
  const offered = useQuoteCommands()(quote, { whatsapp: 'quote-whatsapp' });
  // An empty phone number counts as missing, too.
  if (quote.customerPhone) return offered;
  // The action keeps everything but onPress, and the tooltip takes over the explanation.
  return offered.map(({ onPress: _, ...action }) => ({ ...action, tooltip: t(texts.phoneMissing) }));
}

/** Buttons that turn an accepted quote into a repair or a sale. */
function useConversions(quote: QuoteDetail): PageAction[] {
  const t = useText();
  const { status, devices, counterLines, convertedCaseId, convertedSaleId } = quote;
  // This looks at the stored status, not at the one derived from today's date.
  if (status !== 'accepted') return [];
  const tooltip = t(texts.comingSoon);
  // One device that has no case item yet is enough. A quote without devices gives false.
  const hasDevices = devices.some(({ convertedCaseItemId }) => convertedCaseItemId === null);
  return [
    ...(hasDevices && convertedCaseId === null
      ? [{ label: t(texts.createRepair), icon: mdiWrenchOutline, tooltip, testId: 'quote-to-repair' }]
      : []),
    ...(counterLines.length > 0 && convertedSaleId === null
      ? [{ label: t(texts.chargeAtCounter), icon: mdiCashRegister, tooltip, testId: 'quote-to-sale' }]
      : []),
  ];
}
