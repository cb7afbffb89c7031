export interface Toast {
  /** A notice replaces an earlier one with the same tag. */
  readonly tag: string;
  readonly title: string;
  readonly body: string;
  readonly onOpen: () => void;
}

/** Shows notices of the operating system, even while another window is in front. */
export interface Toaster {
  /** Asks the user for permission once. Must be called directly from a tap. */
  askPermission(): void;
  show(toast: Toast): void;
}

/** Undefined if the browser has no notifications, or only for service workers, as on Android. */
export function browserToaster(): Toaster | undefined {
  if (typeof Notification === 'undefined' || /Android/.test(navigator.userAgent)) return undefined;
  return {
    askPermission() {
      if (Notification.permission === 'default') void Notification.requestPermission();
    },
    show({ tag, title, body, onOpen }) {
      if (Notification.permission !== 'granted') return;
      const notification = new Notification(title, { tag, body });
      notification.onclick = () => {
        window.focus();
        notification.close();
        onOpen();
      };
    },
  };
}

/** For tests: remembers the notices that it should show. */
export function memoryToaster(): Toaster & { readonly shown: Toast[] } {
  const shown: Toast[] = [];
  return { shown, askPermission() {}, show: (toast) => void shown.push(toast) };
}
