// What other features may use of this one.

export { NotificationBell } from './components/notification-bell.tsx';
