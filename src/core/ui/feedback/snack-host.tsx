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

/** Shows what `showSnack` says. Stands once, at the root. */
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
  const snack = useWatch(snackProvider);
  const { toasts, add, close: hide } = Toast.useToastManager<NonNullable<typeof snack>>();
  const viewport = useRef<HTMLDivElement>(null);
  const [lift, setLift] = useState(0);
  useEffect(() => {
    if (!snack) return hide();
    setLift(heightToClear(viewport.current));
    // The next one may have come while this one was going.
    const onClose = () => container.set(snackProvider, (now) => (now?.id === snack.id ? undefined : now));
    add({ id: 'snack', timeout: snack.duration, data: snack, onClose });
  }, [snack, container, add, hide]);
  // The dialog that was saved goes, or the next form brings its buttons, while the notice still shows.
  useRepeat(snack && 200, () => setLift(heightToClear(viewport.current)));
  return (
    <Toast.Portal>
      <Toast.Viewport
        ref={viewport}
        className={styles.viewport}
        style={{ '--lift': `${lift}px` }}
        aria-label={t(notifications)}
        {...holdForItsButtons}
      >
        {toasts.map((toast) => (
          <Toast.Root
            key={toast.id}
            toast={toast}
            className={styles.snack}
            swipeDirection={['down', 'left', 'right']}
            // Escape closes the snack bar, not the dialog under it as well.
            onKeyDown={(event) => event.key === 'Escape' && event.stopPropagation()}
            data-testid={toast.data?.testId}
          >
            {/* A new element each time, or the same words said twice would not be read out again. */}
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

type Pointed = Parameters<NonNullable<ComponentProps<typeof Toast.Viewport>['onMouseMove']>>[0];

/**
 * A pointer holds the notice while it is on the way to one of its buttons. One that only rests where the notice came waits
 * for what is under it.
 */
const holdForItsButtons = {
  onMouseEnter: (event: Pointed) => event.preventBaseUIHandler(),
  onMouseMove(event: Pointed) {
    const hasMoved = event.movementX !== 0 || event.movementY !== 0;
    if (!hasMoved || !(event.target as Element).closest('button')) event.preventBaseUIHandler();
  },
};
