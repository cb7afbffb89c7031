import { Dialog } from '@base-ui/react/dialog';
import { Drawer } from '@base-ui/react/drawer';
import {
  createContext,
  type ReactNode,
  type RefObject,
  useContext,
  useLayoutEffect,
  useMemo,
  useRef,
  useState,
} from 'react';
import { backHandlersProvider, useBack } from '#core/navigation/navigator.ts';
import { useContainer, useWatch } from '#core/providers/react.tsx';
import { TooltipHost } from '../feedback/tooltip-host.tsx';
import { bringsUpKeyboard } from '../fields/touch-device.ts';
import { useWidth, WidthContext } from '../layout/form-factor.ts';
import { MenuHost } from '../menu/menu-host.tsx';
import { shownPage } from '../page/shown-page.ts';
import { useHastyTap } from './hasty-tap.ts';
import { chooseModalContainer, modalWidth } from './modal-container.ts';
import styles from './modal-host.module.css';
import { ModalScopeContext } from './modal-scope.ts';
import { closeModal, forgetModal, type OpenModal, openModalsProvider } from './open-modals.ts';

/** Draws what `showModal` and `showMenu` open, and the tooltip. Stands once, at the root, beside the pages. */
export function ModalHost() {
  return <ModalStack modals={useWatch(openModalsProvider)} />;
}

/** Each modal holds the ones above it, so that Escape, the focus and a tap outside reach the top one only. */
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
  const scope = useMemo(
    () => ({ container, popup, content, close: (result?: unknown) => closeModal(providers, id, result) }),
    [container, content, providers, id],
  );
  const open = modal.phase === 'open';
  useLayoutEffect(() => {
    // The browser takes the focus out of what is inert only when it next draws: a key pressed until then would still count.
    const focused = document.activeElement;
    if (!open && focused instanceof HTMLElement && popup.current?.contains(focused)) focused.blur();
  }, [open]);
  const dismiss = () => dismissible && scope.close();
  useBack(open ? dismiss : undefined);
  const isHastyTap = useHastyTap();
  const leave = (_open: boolean, closing: { reason: string; event: Event }) => {
    if (!open || isHastyTap(closing)) return;
    // As the back button does: a form in here may want to ask about its changes first.
    providers.read(backHandlersProvider).at(-1)?.();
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
        {/* While it fades it still catches the second tap, which would else press what stands below. */}
        <Backdrop forceRender className={styles.backdrop} style={{ pointerEvents: 'auto' }} />
        <Viewport className={`${styles.viewport} ${styles[container]}`}>
          <Popup
            ref={popup}
            // Whoever presses once more while it closes would do it twice.
            inert={!open}
            initialFocus={popup}
            finalFocus={giveBack}
            className={styles.popup}
            style={{ width }}
          >
            {draggable && <div className={styles.handle} />}
            <ModalScopeContext value={scope}>
              <WidthContext value={width}>{content}</WidthContext>
            </ModalScopeContext>
          </Popup>
        </Viewport>
      </Portal>
      <FocusBefore value={before}>{children}</FocusBefore>
    </Root>
  );
}

/** What had the focus before each of the modals below was opened, that of the upper ones first. */
const FocusBefore = createContext<readonly (Element | null)[]>([]);

/** Gives the focus back. A field that takes it while the modal is being drawn would hide from Base UI who had it. */
function useFocusBefore(popup: RefObject<HTMLElement | null>) {
  const below = useContext(FocusBefore);
  const [before] = useState(() => [document.activeElement, ...below]);
  function giveBack(): HTMLElement | boolean {
    const now = document.activeElement;
    const isLeft = popup.current?.contains(now) || now?.closest('[role=dialog][data-closed]');
    // Such as to a field of the next dialog.
    const wentElsewhere = now !== document.body && !isLeft;
    if (wentElsewhere) return false;
    // A question whether to leave a dialog closes with it.
    const last = before.find((element) => element?.isConnected);
    if (!last) return true;
    const returns = last instanceof HTMLElement && last.checkVisibility() && !bringsUpKeyboard(last);
    if (returns && last.tabIndex >= 0) return last;
    // Base UI would choose the first control in a page.
    shownPage()?.focus({ preventScroll: true });
    return false;
  }
  return { before, giveBack };
}
