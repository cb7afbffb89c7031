import { Toast } from '@base-ui/react/toast';
import { mdiClose } from '@mdi/js';
import { type ComponentProps, useEffect, useRef, useState } from 'react';
import { useText } from '#core/l10n/language.ts';
import { close } from '#core/l10n/messages.ts';
import { notifications } from '#core/l10n/words.ts';
import { useContainer, useWatch } from '#core/providers/react.tsx';
import { IconButton } from '../actions/icon-button.tsx';
import { IntentButton } from '../actions/intent-button.tsx';
import { useRepeat } from '../timers/use-repeat.ts';
import { WholeCodes } from '../whole-codes.tsx';
import { heightToClear } from './keep-clear.ts';
import { snackProvider } from './snack.ts';
import styles from './snack-host.module.css';

/** Displays the messages of `showSnack`. There is one, at the root of the app. */
export function SnackHost() {
  return (
    <Toast.Provider timeout={4000}>
      <SnackBar />
    </Toast.Provider>
  );
}

function SnackBar() {
  const t = useText();
  const container = useContainer();
  const snack = useLater(useWatch(snackProvider));
  const { toasts, add, close: hide } = Toast.useToastManager<NonNullable<typeof snack>>();
  const viewport = useRef<HTMLDivElement>(null);
  /** Where the keyboard was before it came here. */
  const cameFrom = useRef<HTMLElement>(null);
  const [lift, setLift] = useState(0);
  useEffect(() => {
    if (!snack) return hide();
    // Right before the next picture is drawn, as measuring earlier would have the page laid out once more.
    requestAnimationFrame(() => setLift(heightToClear(viewport.current)));
    // While this message was closing, the next one may have arrived.
    const onClose = () => {
      if (viewport.current?.contains(document.activeElement))
        cameFrom.current?.focus({ preventScroll: true });
      container.set(snackProvider, (now) => (now?.id === snack.id ? undefined : now));
    };
    add({ id: 'snack', timeout: snack.duration, data: snack, onClose });
  }, [snack, container, add, hide]);
  // Repeated, because the page can change while the message is shown: a dialog closes, or the next form has buttons elsewhere.
  useRepeat(snack && 200, () => setLift(heightToClear(viewport.current)));
  return (
    <Toast.Portal>
      <Toast.Viewport
        ref={viewport}
        className={styles.viewport}
        style={{ '--lift': `${lift}px` }}
        aria-label={t(notifications)}
        onFocus={({ currentTarget, relatedTarget: before }) => {
          if (before instanceof HTMLElement && !currentTarget.contains(before)) cameFrom.current = before;
        }}
        {...holdForItsButtons}
      >
        {toasts.map((toast) => (
          <Toast.Root
            key={toast.id}
            toast={toast}
            className={styles.snack}
            swipeDirection={['down', 'left', 'right']}
            aria-label={t(notifications)}
            // Escape must only close the snack bar, not the dialog below it as well.
            onKeyDown={(event) => event.key === 'Escape' && event.stopPropagation()}
            data-testid={toast.data?.testId}
          >
            {/* A new element for each message, so that screen readers read the same words again. */}
            <Toast.Description key={toast.data?.id} className={styles.message}>
              <WholeCodes>{toast.data?.message ?? ''}</WholeCodes>
            </Toast.Description>
            {toast.data?.action && (
              <IntentButton
                {...toast.data.action}
                intent="neutral"
                variant="transparent"
                onPress={() => {
                  hide();
                  toast.data?.action?.onPress?.();
                }}
              />
            )}
            <IconButton label={t(close)} icon={mdiClose} onPress={() => hide()} />
          </Toast.Root>
        ))}
      </Toast.Viewport>
    </Toast.Portal>
  );
}

/** The message, once the page has drawn what it is about: people wait for that. It goes at once. */
function useLater<T>(message: T | undefined): T | undefined {
  const [later, setLater] = useState(message);
  useEffect(() => {
    // Or the next message would bring it back for a moment.
    if (!message) setLater(undefined);
    const wait = setTimeout(() => setLater(message), 150);
    return () => clearTimeout(wait);
  }, [message]);
  return message && later;
}

type Pointed = Parameters<NonNullable<ComponentProps<typeof Toast.Viewport>['onMouseMove']>>[0];

/**
 * Moving the pointer onto one of its buttons keeps the message open. A pointer that was already there does not: its user is
 * waiting for what the message covers.
 */
const holdForItsButtons = {
  onMouseEnter: (event: Pointed) => event.preventBaseUIHandler(),
  onMouseMove(event: Pointed) {
    const hasMoved = event.movementX !== 0 || event.movementY !== 0;
    if (!hasMoved || !(event.target as Element).closest('button')) event.preventBaseUIHandler();
  },
};
