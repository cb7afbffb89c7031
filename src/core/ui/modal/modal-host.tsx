import { Dialog } from '@base-ui/react/dialog';
import { Drawer } from '@base-ui/react/drawer';
import {
  createContext,
  type ReactNode,
  type RefObject,
  type SyntheticEvent,
  useContext,
  useMemo,
  useRef,
  useState,
} from 'react';
import { presentHandler } from '#core/navigation/handlers.ts';
import { backHandlersProvider, useBack } from '#core/navigation/navigator.ts';
import { LeavingContext, useContainer, useWatch } from '#core/providers/react.tsx';
import { useMeantPresses } from '../actions/use-meant-presses.ts';
import { TooltipHost } from '../feedback/tooltip-host.tsx';
import { bringsUpKeyboard } from '../fields/touch-device.ts';
import { useWidth, WidthContext } from '../layout/form-factor.ts';
import { rem } from '../layout/text-size.ts';
import { MenuHost } from '../menu/menu-host.tsx';
import { shownPage } from '../page/shown-page.ts';
import { useHastyTap } from './hasty-tap.ts';
import { chooseModalContainer, modalWidth } from './modal-container.ts';
import styles from './modal-host.module.css';
import { ModalScopeContext } from './modal-scope.ts';
import { closeModal, forgetModal, type OpenModal, openModalsProvider } from './open-modals.ts';

/** Draws what `showModal` and `showMenu` open, and the tooltip. There is one, at the root next to the pages. */
export function ModalHost() {
  useMeantPresses();
  return <ModalStack modals={useWatch(openModalsProvider)} />;
}

/** Nests each modal in the one below it, so that Escape, the focus and taps outside only affect the top one. */
function ModalStack({ modals: [modal, ...above] }: { modals: readonly OpenModal[] }) {
  if (!modal) {
    return (
      <>
        <MenuHost />
        <TooltipHost />
      </>
    );
  }
  return (
    <Modal key={modal.id} modal={modal}>
      <ModalStack modals={above} />
    </Modal>
  );
}

function Modal({ modal, children }: { modal: OpenModal; children: ReactNode }) {
  const providers = useContainer();
  const screenWidth = useWidth();
  const [container] = useState(() => chooseModalContainer(modal, screenWidth));
  const width = modalWidth(container, modal.size, screenWidth);
  const popup = useRef<HTMLDivElement>(null);
  const { before, giveBack } = useFocusBefore(popup);
  const { id, content, dismissible } = modal;
  const leaving = useRef(false);
  const scope = useMemo(() => {
    function close(result?: unknown): void {
      leaving.current = true;
      // The focus leaves before anything changes, as moving it later would have the page laid out once more.
      const focused = document.activeElement;
      if (focused instanceof HTMLElement && popup.current?.contains(focused)) focused.blur();
      closeModal(providers, id, result);
    }
    return { id, container, popup, close };
  }, [container, providers, id]);
  const open = modal.phase === 'open';
  const dismiss = () => dismissible && scope.close();
  useBack(open ? dismiss : undefined);
  const isHastyTap = useHastyTap();
  const leave = (_open: boolean, closing: { reason: string; event: Event }) => {
    if (!open || isHastyTap(closing)) return;
    // Does the same as the back button, as a form in the modal may want to ask about its changes.
    presentHandler(providers.read(backHandlersProvider))?.();
  };
  const draggable = container === 'sheet' && dismissible;
  const { Root, Portal, Backdrop, Viewport, Popup } = draggable ? Drawer : Dialog;
  return (
    <Root
      open={open}
      disablePointerDismissal={!dismissible}
      onOpenChange={leave}
      onOpenChangeComplete={(shown) => !shown && forgetModal(providers, id)}
    >
      <Portal>
        {/* During the closing animation it still catches the second tap of a double tap, which would otherwise press
            something below. */}
        <Backdrop forceRender className={styles.backdrop} style={{ pointerEvents: 'auto' }} />
        <Viewport className={`${styles.viewport} ${styles[container]}`} style={{ pointerEvents: 'auto' }}>
          <Popup
            ref={popup}
            {...(!open && ignoresPresses)}
            initialFocus={popup}
            finalFocus={giveBack}
            className={styles.popup}
            style={{ width: rem(width) }}
          >
            {draggable && <div className={styles.handle} />}
            <ModalScopeContext value={scope}>
              <WidthContext value={width}>
                <LeavingContext value={leaving}>{content}</LeavingContext>
              </WidthContext>
            </ModalScopeContext>
          </Popup>
        </Viewport>
      </Portal>
      <FocusBefore value={before}>{children}</FocusBefore>
    </Root>
  );
}

const ignore = (event: SyntheticEvent) => {
  event.preventDefault();
  event.stopPropagation();
};

/**
 * Another press during the closing animation would do things twice. `inert` would do the same, but have the browser work out the
 * looks of everything in the dialog anew.
 */
const ignoresPresses = {
  // Also gives no field the focus, which would bring up the keyboard.
  onMouseDownCapture: ignore,
  onClickCapture: ignore,
  onKeyDownCapture: ignore,
};

/** Where the focus was before the modals below were opened, starting with the upper ones. */
const FocusBefore = createContext<readonly HTMLElement[]>([]);

/** Returns the focus after closing. Base UI cannot do that if a field takes the focus while the modal is being drawn. */
function useFocusBefore(popup: RefObject<HTMLElement | null>) {
  const below = useContext(FocusBefore);
  const [before] = useState(() => [...focusedPlaces(), ...below]);
  function giveBack(): HTMLElement | boolean {
    const now = document.activeElement;
    const isLeft = popup.current?.contains(now) || now?.closest('[role=dialog][data-closed]');
    // For instance to a field of the next dialog.
    const wentElsewhere = now !== document.body && !isLeft;
    if (wentElsewhere) return false;
    const last = before.find(canReturn) ?? shownPage();
    if (last && last.tabIndex >= 0) return last;
    // Otherwise Base UI would choose the first control of a page.
    last?.setAttribute('tabindex', '-1');
    last?.focus({ preventScroll: true });
    return false;
  }
  return { before, giveBack };
}

/**
 * What has the focus, and the parts of the page around it. A button can be gone when its dialog closes: that to pay is, once
 * all is paid. The Tab key then goes on from where it was.
 */
function focusedPlaces(): HTMLElement[] {
  const places: HTMLElement[] = [];
  let place = document.activeElement;
  while (place instanceof HTMLElement && place !== document.body) {
    places.push(place);
    place = place.parentElement?.closest('[role=group], section, [role=dialog], [data-page]') ?? null;
  }
  return places;
}

/** A question about leaving a dialog can close together with that dialog. */
const canReturn = (place: HTMLElement) =>
  place.checkVisibility() &&
  !place.matches(':disabled') &&
  !place.closest('[data-closed]') &&
  !bringsUpKeyboard(place);
