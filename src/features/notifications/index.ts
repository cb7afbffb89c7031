// The screens and components that other features show, and the paths to them.

export { NotificationBell } from './components/notification-bell.tsx';
