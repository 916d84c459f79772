export { CalendarDialog } from './CalendarDialog';
