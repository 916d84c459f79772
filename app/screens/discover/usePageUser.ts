import { hasMemberServices } from '@/client/operations/membership';
import { useAppSelector } from '@/store';
import { getUserSelector } from '@/store/selectors';

/** The user as pages are told. The operator may see the login to the operator's own chat server only. */
export function usePageUser() {
  const user = useAppSelector(getUserSelector);
  const isOperators = useAppSelector(({ server }) => hasMemberServices(server));
  return isOperators ? user : { ...user, token: undefined };
}
