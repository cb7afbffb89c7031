/** The form in which a modal is shown. */
export type ModalContainer = 'dialog' | 'sheet' | 'sidePanel' | 'fullScreen';

export type ModalSize = 's' | 'm' | 'l';

const widths = {
  dialog: { s: 400, m: 600, l: 800 },
  sidePanel: { s: 480, m: 560, l: 640 },
};

interface Wishes {
  fullScreenOnPhone?: boolean;
  sidePanelOnWide?: boolean;
}

export function chooseModalContainer(wishes: Wishes, screenWidth: number): ModalContainer {
  if (screenWidth < 600) return wishes.fullScreenOnPhone ? 'fullScreen' : 'sheet';
  return wishes.sidePanelOnWide ? 'sidePanel' : 'dialog';
}

/** Dialogs and side panels leave 48 px of the page visible. */
export function modalWidth(container: ModalContainer, size: ModalSize, screenWidth: number): number {
  if (container === 'sheet' || container === 'fullScreen') return screenWidth;
  return Math.min(widths[container][size], screenWidth - 48);
}
