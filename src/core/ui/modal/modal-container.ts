/** How a modal is presented. */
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

/** A dialog and a side panel leave 48 px of the page in sight. */
export function modalWidth(container: ModalContainer, size: ModalSize, screenWidth: number): number {
  if (container === 'sheet' || container === 'fullScreen') return screenWidth;
  return Math.min(widths[container][size], screenWidth - 48);
}
