import type { EmployeeRole } from "@/records/staff";
import { ModalSelector } from "@/ui/fields/ModalSelector";
import { dialogStyles } from "../common/StaffDialog";

interface Props {
  label: string;
  roles: EmployeeRole[];
  /** The chosen role's `ID`. */
  value: number | null;
  onChange: (role: number) => void;
}

export const RoleSelector = ({ roles, ...props }: Props) => (
  <ModalSelector
    {...props}
    columns={2}
    data={roles.map(({ ID, ROLE_NAME }) => ({ label: ROLE_NAME, value: ID }))}
    containerStyle={dialogStyles.field}
  />
);
