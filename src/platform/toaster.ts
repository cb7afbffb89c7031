export interface Toast {
  /** The same tag replaces what it showed before. */
  readonly tag: string;
  readonly title: string;
  readonly body: string;
  readonly onOpen: () => void;
}

/** Shows notices beside the app, whatever window is in front. */
export interface Toaster {
  /** Asks the user for it, once. Must be called right from a tap. */
  askPermission(): void;
  show(toast: Toast): void;
}

/** Absent where the browser has no notifications, or leaves them to service workers, as Android's do. */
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

/** Keeps what it was told to show. */
export function memoryToaster(): Toaster & { readonly shown: Toast[] } {
  const shown: Toast[] = [];
  return { shown, askPermission() {}, show: (toast) => void shown.push(toast) };
}
