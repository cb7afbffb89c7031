// What other features may use of this one.

export { NotificationBell } from './parts/notification-bell.tsx';
